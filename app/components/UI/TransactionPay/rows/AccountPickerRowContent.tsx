import {
  type BottomSheetRef,
  ChoiceRow,
  FontWeight,
  ListItem,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { isSameHex, renderShortAddress, ZERO_ADDRESS } from '@nembra/primitives';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { strings } from '~/locales/i18n';
import { AddressAvatar, ConfirmationSheet, useConfirmationContext } from '~/screens/Confirmations';
import { toSearchText } from '~/util/toSearchText';

/** The id is the account's address. */
export type AccountPickerEntry = { id: string; name: string };

export const AccountPickerTestIds = {
  ROW: 'account-picker-row',
  MODAL: 'account-picker-modal',
  SEARCH: 'account-picker-search',
  ACCOUNT_ITEM: 'account-picker-item',
} as const;

type PickerProps<Entry extends AccountPickerEntry> = {
  label: string;
  accounts: readonly Entry[];
  selectedId: string | undefined;
  /** Without it, the account cannot be changed. */
  onSelect?: (id: string) => void;
  formatBalance(entry: Entry): string | undefined;
};

/** A row with the selected account, which opens the list of accounts. */
export function AccountPickerRowContent<Entry extends AccountPickerEntry>({ onSelect, ...picker }: PickerProps<Entry>) {
  const { showSheet } = useConfirmationContext();
  const { accounts, label, selectedId = '' } = picker;
  const selected = accounts.find(({ id }) => isSameHex(id, selectedId));
  const canChoose = onSelect && accounts.length > 1;
  return (
    <ChoiceRow
      avatar={<AddressAvatar address={selectedId || ZERO_ADDRESS} size="lg" />}
      label={label}
      value={selected?.name ?? renderShortAddress(selectedId)}
      detail={selected && renderShortAddress(selectedId)}
      detailProps={ADDRESS}
      onPress={canChoose ? () => showSheet(<AccountSheet {...picker} onSelect={onSelect} />) : undefined}
      testID={AccountPickerTestIds.ROW}
    />
  );
}

const ADDRESS = { fontFamily: 'mono', variant: TextVariant.BodySm, fontWeight: FontWeight.Regular } as const;

function AccountSheet<Entry extends AccountPickerEntry>({
  accounts,
  selectedId,
  onSelect,
  formatBalance,
}: PickerProps<Entry>) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const [query, setQuery] = useState('');
  const sought = toSearchText(query.trim());
  const found = accounts.filter(({ id, name }) => toSearchText(`${name} ${id}`).includes(sought));
  const choose = (id: string) => sheet.current?.onCloseBottomSheet(() => onSelect?.(id));
  return (
    <ConfirmationSheet ref={sheet} title={strings('pay.choose_account')} testID={AccountPickerTestIds.MODAL}>
      <View style={tw('gap-3')}>
        <SearchTextField
          testID={AccountPickerTestIds.SEARCH}
          value={query}
          onChangeText={setQuery}
          placeholder={strings('pay.search_accounts')}
        />
        <View role="radiogroup">
          {found.map((account) => (
            <ListItem
              key={account.id}
              avatar={<AddressAvatar address={account.id || ZERO_ADDRESS} size="lg" />}
              title={account.name}
              description={renderShortAddress(account.id)}
              value={formatBalance(account)}
              isSelected={isSameHex(account.id, selectedId)}
              onPress={() => choose(account.id)}
              testID={`${AccountPickerTestIds.ACCOUNT_ITEM}-${account.id}`}
            />
          ))}
        </View>
        {found.length === 0 ? <Text color={TextColor.TextAlternative}>{strings('pay.no_accounts')}</Text> : null}
      </View>
    </ConfirmationSheet>
  );
}
