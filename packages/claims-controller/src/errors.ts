/** Converts an error response of any form to an error with one sentence. */
export async function getErrorFromResponse(response: Response): Promise<Error> {
  const statusCode = response.status;
  const contentType = response.headers.get('content-type') ?? '';
  try {
    if (contentType.includes('application/json')) {
      const { error, message } = Object(await response.json()) as { error?: string; message?: string };
      return new Error(`error: ${error ?? message ?? 'Unknown error'}, statusCode: ${statusCode}`);
    }
    if (contentType.includes('text/plain')) {
      return new Error(`error: ${await response.text()}, statusCode: ${statusCode}`);
    }
    const { data } = response as Response & { data?: unknown };
    return new Error(`error: ${typeof data === 'string' ? data : 'Unknown error'}, statusCode: ${statusCode}`);
  } catch {
    return new Error(`HTTP ${statusCode} error`);
  }
}

export function createSentryError(message: string, cause: unknown): Error {
  return new Error(message, { cause });
}
