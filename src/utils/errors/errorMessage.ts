/** What a failure says of itself, for a message that wraps it. */
export function errorMessage(error: unknown): string {
  return (error instanceof Error && error.message) || 'Unknown error';
}
