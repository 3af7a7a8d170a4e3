const PREFIX = 'Error: [ethjs-rpc] rpc error with payload ';
const MARK = 'Error: ';

/** A node's error message without the quoted request. */
export function extractEthjsErrorMessage(message: string): string {
  if (!message.includes(PREFIX)) return message;
  const rest = message.slice(PREFIX.length);
  const mark = rest.indexOf(MARK);
  return mark === -1 ? '' : rest.slice(mark + MARK.length);
}
