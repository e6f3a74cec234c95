export type Guarded = 'camera' | 'microphone' | 'photos' | 'position';

/** The member, or the phone's settings, keep the app from something. The message tells the member what to do. */
export class AccessDenied extends Error {
  readonly to: Guarded;

  constructor(to: Guarded) {
    super(`Please allow this app to use your ${to}, then try again`);
    this.to = to;
  }
}
