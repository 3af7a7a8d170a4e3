import { EngineHolder } from '~/core/Engine/holder';

/** The service keeps its answers for a while: without this a pull to refresh would bring nothing new. */
export const renewAnswers = (): Promise<void> => EngineHolder.context.SocialService.invalidateQueries();
