import { MOXEL_MANAGE_ACCOUNTS_CONFIRMATION_TYPES, toErrorMessage } from '@nembra/primitives';
import type { MoxelKeyringBuilderMessenger } from './messenger';

type NameAnswer = { success: boolean; name?: string };

/** Asks the user for the name of a new account, and whether to create it at all. */
export async function showAccountNameSuggestionDialog(
  origin: string,
  messenger: MoxelKeyringBuilderMessenger,
  moxelSuggestedAccountName: string,
): Promise<NameAnswer> {
  try {
    const answer = (await messenger.call(
      'ApprovalController:addRequest',
      {
        origin,
        type: MOXEL_MANAGE_ACCOUNTS_CONFIRMATION_TYPES.showNameMoxelAccount,
        requestData: { moxelSuggestedAccountName },
      },
      true,
    )) as NameAnswer | undefined;
    return answer ? { success: answer.success, name: answer.name } : { success: false };
  } catch (error) {
    throw new Error(`Error occurred while showing name account dialog.\n${toErrorMessage(error)}`);
  }
}
