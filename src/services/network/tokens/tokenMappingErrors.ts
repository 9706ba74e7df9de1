/**
 * Errors of the token mappings, told apart by their class or their code, as the subclasses keep
 * the base's name. Each subclass fixes the code, and the base carries optional details.
 */
export class TokenMappingError extends Error {
  override readonly name: string = 'TokenMappingError';

  constructor(
    message: string,
    readonly code: string,
    readonly details?: unknown,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}

export class TokenMappingAPIError extends TokenMappingError {
  constructor(
    message: string,
    readonly status?: number,
  ) {
    super(message, 'API_ERROR', { status });
  }
}

export class TokenMappingCacheError extends TokenMappingError {
  constructor(message: string, options?: ErrorOptions) {
    // The undefined fills the place of the details, so that the options with the cause reach
    // Error.
    super(message, 'CACHE_ERROR', undefined, options);
  }
}

export class TokenMappingValidationError extends TokenMappingError {
  constructor(message: string, details?: unknown) {
    super(message, 'VALIDATION_ERROR', details);
  }
}
