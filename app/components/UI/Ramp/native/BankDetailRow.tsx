import { CopyButton, KeyValueRow } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { ClipboardHelper } from '~/util/clipboard';

export const BANK_DETAIL_ROW_TEST_IDS = { COPY_BUTTON: 'copy-button' } as const;

export const BankDetailRow = ({ label, value }: { label: string; value: string }) => (
  <KeyValueRow
    keyLabel={label}
    value={value}
    valueEndAccessory={
      <CopyButton
        testID={BANK_DETAIL_ROW_TEST_IDS.COPY_BUTTON}
        accessibilityLabel={strings('deposit.bank_details.copy', { label })}
        copyText={value}
        onCopy={ClipboardHelper.setString}
      />
    }
  />
);
