export class FriendError extends Error {
  readonly code: string;

  constructor(message: string, code: string, options?: ErrorOptions) {
    super(message, options);
    this.code = code;
  }
}

export class FriendAlreadyExistsError extends FriendError {
  override name = 'FriendAlreadyExistsError';

  constructor(ilumoName: string) {
    super(`Friend with Ilumo name "${ilumoName}" already exists`, 'FRIEND_ALREADY_EXISTS');
  }
}

export class FriendNotFoundError extends FriendError {
  override name = 'FriendNotFoundError';

  constructor(ilumoName: string) {
    super(`Friend with Ilumo name "${ilumoName}" not found`, 'FRIEND_NOT_FOUND');
  }
}

export class InvalidIlumoNameError extends FriendError {
  override name = 'InvalidIlumoNameError';

  constructor(ilumoName: string) {
    super(`Invalid or non-existent Ilumo name: "${ilumoName}"`, 'INVALID_ILUMO_NAME');
  }
}

/** The lookup failed, so it is not known whether the name exists. */
export class NameLookupError extends FriendError {
  override name = 'NameLookupError';

  constructor(ilumoName: string, options?: ErrorOptions) {
    const message = `"${ilumoName}" could not be looked up. Check your connection and try again.`;
    super(message, 'NAME_LOOKUP_FAILED', options);
  }
}

export class FriendStorageError extends FriendError {
  override name = 'FriendStorageError';

  constructor(message: string, options?: ErrorOptions) {
    super(message, 'FRIEND_STORAGE_ERROR', options);
  }
}
