import type { ComponentType } from 'react';
import type { HomepageActions, HomepageSectionProps } from '~/components/UI/Homepage';
import { NetworkConnectionBanner } from '~/components/UI/Networks';
import { TokensSection } from '~/components/UI/Tokens';
import { VornRegistrationNotice } from '~/components/UI/VornRegistration';
import { openReceive } from '~/screens/Accounts';
import { MenuButton } from '~/screens/Menu';
import { BackupAlert } from '~/screens/Onboarding';
import { handleSendPageNavigation, InitSendLocation } from '~/screens/Send';
import { MoreSection } from './MoreSection';
import { ScanButton } from './ScanButton';

// What stands on the home. A feature joins it with one line.

/** At the end of the header, from left to right: each a `ButtonIcon`. */
export const HEADER_BUTTONS: Record<string, ComponentType> = {
  scanner: ScanButton,
  menu: MenuButton,
};

/** What the buttons of the grid start. Their order, words and icons are the grid's. */
export const HOME_ACTIONS: HomepageActions = {
  send: { open: (navigate) => handleSendPageNavigation(navigate, { location: InitSendLocation.HomePage }) },
  receive: { open: openReceive, worksOffline: true },
};

/** Below the buttons, the most urgent first. Each draws one banner without margins, or nothing. */
export const HOME_NOTICES: Record<string, ComponentType> = {
  backup: BackupAlert,
  networkConnection: NetworkConnectionBanner,
  vornRegistration: VornRegistrationNotice,
};

/** From top to bottom, each in a `HomepageSectionWrapper`. */
export const HOME_SECTIONS: Record<string, ComponentType<HomepageSectionProps>> = {
  tokens: TokensSection,
  more: MoreSection,
};
