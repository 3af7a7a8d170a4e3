import { Text, TextColor, type TextProps } from '@nembra/design-system';
import { parseNembraUrl, validateLink } from '@nembra/moxel-content';
import type { ReactNode } from 'react';
import { Engine } from '~/core/Engine';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { links } from '~/platform/links';
import { selectMoxel } from '~/selectors/moxels';
import { showAlert } from '~/util/alert';
import { AppLogger } from '~/util/logger';
import { isCovered } from '~/util/navigation/isCovered';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import { openInMain } from '~/util/navigation/openInMain';
import { useMoxelName } from '../../names/useMoxelName';
import { openMoxelPage } from '../../openMoxelPage';
import { toForeignText } from '../fitContent';
import { useMoxelInterface } from '../MoxelInterfaceProvider';

export type MoxelUILinkProps = {
  href: string;
  /** The link is part of a text, and uses its size. */
  isInline?: boolean;
  textVariant?: TextProps['variant'];
  textFontWeight?: TextProps['fontWeight'];
  children?: ReactNode;
};

/** A link in a Moxel's content. The user sees its target before it opens. */
export function MoxelUILink({ href, isInline, textVariant, textFontWeight, children }: MoxelUILinkProps) {
  const { moxelId } = useMoxelInterface();
  const name = useMoxelName(moxelId);
  return (
    <Text
      accessibilityRole="link"
      color={TextColor.PrimaryDefault}
      variant={isInline ? textVariant : undefined}
      fontWeight={textFontWeight}
      onPress={() => follow(href, name)}
    >
      {children}
    </Text>
  );
}

function follow(href: string, name: string): void {
  try {
    const { username, password } = new URL(href);
    if (username || password) throw new Error('A name before the host hides where the link leads');
    // The URL was checked when it was rendered, but may have become a known phishing site since.
    validateLink(href, {
      isOnPhishingList: (url) => Engine.context.PhishingController.testOrigin(url),
      getMoxel: (id) => selectMoxel(ReduxService.store.getState(), id),
    });
  } catch (error) {
    AppLogger.log('A link of a Moxel was refused', error);
    showAlert({ title: strings('moxels.link_refused'), message: strings('moxels.link_refused_description') });
    return;
  }
  if (href.startsWith('nembra:')) {
    openPlace(href);
    return;
  }
  const isMail = /^mailto:/i.test(href);
  showAlert({
    title: strings(isMail ? 'moxels.write_mail' : 'moxels.open_link'),
    message: strings('moxels.link_leads_to', {
      name,
      address: toForeignText(isMail ? href.slice(7) : new URL(href).href, new URL(href).origin.length + 200),
    }),
    buttons: [
      { text: strings('controls.cancel'), style: 'cancel' },
      {
        text: strings('moxels.open'),
        // While a request is open, the wallet's browser would open hidden below it.
        onPress: () => (isMail || isUserAsked() ? void links.open(href).catch(() => undefined) : openInBrowser(href)),
      },
    ],
  });
}

const isUserAsked = () => Object.keys(Engine.context.ApprovalController.state.pendingApprovals).length > 0;

function openPlace(href: string): void {
  // Navigating away would close the confirmation, and lose what the user has chosen in it.
  if (isCovered()) {
    showAlert({ title: strings('ecosystem.error.busy') });
    return;
  }
  const { page, moxelId } = parseNembraUrl(href);
  if (moxelId && page !== 'client') openMoxelPage(moxelId, page);
  else if (NavigationHolder.navigation) {
    openInMain(NavigationHolder.navigation, { screen: RouteNames.HOME_TABS, pop: true });
  }
}
