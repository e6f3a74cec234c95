/** What the member, or the phone's settings, can keep from the app. */
type Guarded = 'camera' | 'clipboard' | 'microphone' | 'photos' | 'position';

export type Reason =
  Guarded | 'wrong_format' | 'empty_file' | 'no_sound' | 'too_large' | 'video_failed' | 'other_identity';

/** Something that the app itself can't do or take. The member reads the reason in their own language. */
export class Refusal extends Error {
  readonly reason: Reason;
  /** For what is too large. */
  readonly megabytes: number | undefined;

  constructor(reason: Reason, megabytes?: number) {
    super(reason);
    this.reason = reason;
    this.megabytes = megabytes;
  }
}
