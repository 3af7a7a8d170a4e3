import { Text, TextColor, TextVariant } from '@nembra/design-system';
import { BottomSheet } from '~/component-library/components/BottomSheets/BottomSheet';
import { strings } from '~/locales/i18n';

/** Explains what the date on which an account was added means for its activity. */
export function ImportWalletTipBottomSheet() {
  const title = strings('transactions.import_wallet_label');
  return (
    <BottomSheet isScrollable accessibilityLabel={title}>
      <Text variant={TextVariant.HeadingMd} twClassName="px-6 pb-2 pt-4" testID="import-wallet-tip-title">
        {title}
      </Text>
      <Text color={TextColor.TextAlternative} twClassName="px-6 pb-6">
        {strings('transactions.import_wallet_tip')}
      </Text>
    </BottomSheet>
  );
}
