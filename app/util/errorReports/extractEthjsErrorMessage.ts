const PREFIX = 'Error: [ethjs-rpc] rpc error with payload ';
const MARK = 'Error: ';

/** What a node said, without the request that it was asked. */
export function extractEthjsErrorMessage(message: string): string {
  if (!message.includes(PREFIX)) return message;
  const rest = message.slice(PREFIX.length);
  const mark = rest.indexOf(MARK);
  return mark === -1 ? '' : rest.slice(mark + MARK.length);
}
