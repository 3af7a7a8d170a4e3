import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/** Loads the list of followed traders. If that fails, the earlier list stays. */
export async function hydrateSocialFollowing(): Promise<void> {
  try {
    await EngineHolder.controllerMessenger.call('SocialController:updateFollowing');
  } catch (error) {
    AppLogger.error(error, 'hydrateSocialFollowing failed');
  }
}
