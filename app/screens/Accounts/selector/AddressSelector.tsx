import type { AccountGroupObject } from '@nembra/account-tree-controller';
import { Icon, Text, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { strings } from '~/locales/i18n';
import { AddressSelectorSelectors } from '../testIds';
import { AccountPickerSheet } from './AccountPickerSheet';

export type AddressSelectorProps = {
  accountGroup: AccountGroupObject;
  onSelectAccount: (accountGroup: AccountGroupObject) => void;
};

/** The heading above an account's addresses; a press opens a list to choose another account. */
export function AddressSelector({ accountGroup, onSelectAccount }: AddressSelectorProps) {
  const tw = useTailwind();
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <Touchable
        testID={AddressSelectorSelectors.ACCOUNT_PICKER_DROPDOWN}
        aria-expanded={isOpen}
        onPress={() => setIsOpen(true)}
        style={tw('max-w-full flex-row items-center gap-2 self-start')}
      >
        <Text variant={TextVariant.PageHeading} numberOfLines={2} twClassName="shrink">
          {accountGroup.metadata.name}
        </Text>
        <Icon name="ArrowDown" />
      </Touchable>
      {isOpen ? (
        <AccountPickerSheet
          label={strings('multichain_accounts.accounts')}
          selectedAccountGroup={accountGroup}
          onSelectAccount={onSelectAccount}
          onClose={() => setIsOpen(false)}
        />
      ) : null}
    </>
  );
}
