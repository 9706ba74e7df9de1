export interface Update {
  id?: string;
}

/** Updates the app's code over the air. Updates with an invalid signature are neither reported nor downloaded. */
export interface UpdateService {
  readonly isEnabled: boolean;
  /** The latest update, if it is newer than the running code. */
  check(): Promise<Update | undefined>;
  /** Downloads the latest update. It runs at the next start in any case. */
  fetch(): Promise<Update | undefined>;
  /** The id of the update that is downloaded but does not run yet. */
  pendingId(): string | undefined;
  /** The listener may also be called when nothing has changed. */
  onChange(listener: () => void): () => void;
  reload(): Promise<void>;
  /** The running update. Undefined while the app runs its built-in code. */
  running(): { id: string; createdAt?: Date } | undefined;
}
