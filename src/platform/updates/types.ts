export interface Update {
  id?: string;
}

/** Brings new code over the air. It neither reports nor downloads an update whose signature fails. */
export interface UpdateService {
  readonly isEnabled: boolean;
  /** The newest update, if it is newer than the code that runs. */
  check(): Promise<Update | undefined>;
  /** Downloads whatever is newest now. That runs at the next start, asked for or not. */
  fetch(): Promise<Update | undefined>;
  /** Of the update that is downloaded and does not run yet. */
  pendingId(): string | undefined;
  /** The listener may also be called when nothing has changed. */
  onChange(listener: () => void): () => void;
  reload(): Promise<void>;
  /** Absent while the code of the installed app runs. */
  running(): { id: string; createdAt?: Date } | undefined;
}
