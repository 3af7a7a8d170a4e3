/*
 * Shows a danger icon for a native coin with an unexpected symbol, and the sheet that explains it.
 * The two are not connected directly: the icon asks the page to open the 'oddCoin' sheet, and the
 * sheet gets its token and network as plain texts.
 */
import { type BottomSheetRef, Button, ButtonIcon, IconSize, Text, TextColor } from '@nembra/design-system';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { useIsOriginalNativeTokenSymbol } from '~/hooks/useIsOriginalNativeTokenSymbol';
import { strings } from '~/locales/i18n';
import type { TokenPage } from '../tables';
import { TokenOverviewSelectorsIDs as ids } from '../testIds';

/** Warns when a network's native coin has another symbol than the one known for the network. */
export function ScamWarningIcon({ token, network, openSheet }: TokenPage) {
  // The network's ticker is the symbol to check; the token's own symbol stands in when the network
  // has none.
  const isOriginal = useIsOriginalNativeTokenSymbol(token.chainId, network.ticker ?? token.symbol);
  // Only a definite false counts as a mismatch. Any other result, such as one that isn't known
  // yet, shows no icon.
  if (isOriginal !== false || !(token.isNative || token.isETH)) return null;
  return (
    <ButtonIcon
      iconName="Danger"
      iconProps={{ color: 'error-default', size: IconSize.Lg }}
      accessibilityLabel={strings('security_trust.odd_coin.title')}
      onPress={() => openSheet('oddCoin')}
      testID={ids.SCAM_WARNING}
    />
  );
}

export function ScamWarningSheet({ token, network, onClose }: { token: string; network: string; onClose: () => void }) {
  // Lets the footer button close the sheet through the sheet itself, instead of calling onClose
  // directly.
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('security_trust.odd_coin.title')}
      onClose={onClose}
      footer={
        <Button isFullWidth onPress={() => sheet.current?.onCloseBottomSheet()}>
          {strings('security_trust.blocked.close')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative}>
        {strings('security_trust.odd_coin.description', { token, network })}
      </Text>
    </TitledSheet>
  );
}
