import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { DeepLinkModal } from './DeepLinkModal';

export const DEEP_LINK_SHEETS: ScreenTable = {
  [RouteNames.MODAL.DEEP_LINK_MODAL]: { getComponent: () => DeepLinkModal },
};
