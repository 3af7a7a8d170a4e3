import { MESSAGE_SIGNER_MOXEL_ID, type MessageSignerRequest, type MoxelRequest } from '@nembra/message-signer';
import { ORIGIN_NEMBRA } from '@nembra/primitives';

/** Sends a request to the Moxel that holds a recovery phrase's sign-in key. */
export async function askSigner(
  handleRequest: (request: MoxelRequest) => Promise<unknown>,
  request: MessageSignerRequest,
): Promise<string> {
  const answer = await handleRequest({
    moxelId: MESSAGE_SIGNER_MOXEL_ID,
    origin: ORIGIN_NEMBRA,
    handler: 'onRpcRequest',
    request,
  });
  if (typeof answer !== 'string') throw new Error('The signer did not answer with a text');
  return answer;
}
