import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectDeepLinkModalDisabled } from '~/selectors/settings';
import { createNavigationDetails } from '~/util/navigation/navUtils';
import { DeepLinkModalLinkType } from './supportedActions';

export type DeepLinkAnswer = 'accepted' | 'rejected';

type Shown = {
  /** The text below the title. */
  description: string;
  /** Called once when the sheet has closed, with the user's answer, or without one if something else closed it. */
  onClose(answer?: DeepLinkAnswer): void;
};

export type DeepLinkModalParams = Shown &
  (
    | { linkType: 'public' | 'private'; onContinue(): void }
    | { linkType: 'invalid' | 'unsupported'; onContinue?(): void; onOpenNembraStore(): void }
  );

export const createDeepLinkModalNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.MODAL.DEEP_LINK_MODAL,
);

/** Whether the user has switched off this question for links of this type. */
export const isInterstitialSkipped = (linkType: DeepLinkModalLinkType) =>
  linkType === DeepLinkModalLinkType.PRIVATE && selectDeepLinkModalDisabled(ReduxService.store.getState());

/** Asks the user whether to follow a link, unless the question can be skipped. */
export async function handleDeepLinkModalDisplay(params: DeepLinkModalParams): Promise<void> {
  if (isInterstitialSkipped(params.linkType)) {
    params.onContinue?.();
    return;
  }
  if (!NavigationHolder.navigation) throw new Error('A link has come before the screens');
  NavigationHolder.navigation.navigate(...createDeepLinkModalNavDetails(params));
}
