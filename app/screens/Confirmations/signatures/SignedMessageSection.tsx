import { FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { CopyButton } from '../rows/CopyButton';
import { ConfirmationRowComponentIDs } from '../testIds';

/**
 * The site's text, in a box so that it cannot be mistaken for the wallet's. It scrolls with the screen, so its end is
 * not hidden.
 */
export function SignedMessageSection({ copyText, children }: { copyText: string; children: ReactNode }) {
  const tw = useTailwind();
  return (
    <View style={tw('mt-3 rounded-xl bg-muted px-4 pb-4 pt-2')} testID={ConfirmationRowComponentIDs.MESSAGE}>
      <View style={tw('-mr-2 flex-row items-center justify-between')}>
        <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={TextColor.TextAlternative}>
          {strings('confirm.message')}
        </Text>
        <CopyButton copyText={copyText} />
      </View>
      {children}
    </View>
  );
}
