/** Makes one JSON-RPC request to a node. */
export async function rpc(url: string, method: string, params: unknown[] = []): Promise<unknown> {
  const response = await fetch(url, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ jsonrpc: '2.0', id: 1, method, params }),
  });
  const answer = (await response.json()) as { result?: unknown; error?: { message: string } };
  // JSON-RPC reports a failed call in the body, so this member decides and not the HTTP status. A
  // body that is not JSON already rejects above.
  if (answer.error) throw new Error(`${method}: ${answer.error.message}`);
  return answer.result;
}
