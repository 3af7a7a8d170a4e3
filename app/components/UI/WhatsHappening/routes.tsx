import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { WhatsHappeningDetailView } from './WhatsHappeningDetailView';

export const WHATS_HAPPENING_SCREENS: ScreenTable = {
  [RouteNames.WHATS_HAPPENING_DETAIL]: { getComponent: () => WhatsHappeningDetailView },
};
