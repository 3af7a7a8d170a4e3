import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/** Reads whom the user follows. Without an answer what was known stays. */
export async function hydrateSocialFollowing(): Promise<void> {
  try {
    await EngineHolder.controllerMessenger.call('SocialController:updateFollowing');
  } catch (error) {
    AppLogger.error(error, 'hydrateSocialFollowing failed');
  }
}
