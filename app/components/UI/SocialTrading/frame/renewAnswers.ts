import { EngineHolder } from '~/core/Engine/holder';

/** Clears the service's cache, or a pull to refresh would return the same data. */
export const renewAnswers = (): Promise<void> => EngineHolder.context.SocialService.invalidateQueries();
