import { CORVEL_WEBSITE_URL } from '~/constants/corvel';
import type { LinkHandler } from '~/core/DeeplinkManager';
import { strings } from '~/locales/i18n';
import { openHelpLink } from '~/util/openHelpLink';

/** Opens the fixed page about protected transactions, never an address from the link. */
export const corvelLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.corvel'),
  open: () => openHelpLink(CORVEL_WEBSITE_URL),
};
