export type Guarded = 'camera' | 'microphone' | 'photos' | 'position';

/** The member, or the phone's settings, keep the app from something. */
export class AccessDenied extends Error {
  readonly to: Guarded;

  constructor(to: Guarded) {
    super(`No access to the ${to}`);
    this.to = to;
  }
}
