/*
 * Shows choices in a sheet and narrows them as the user types. The query lives here, while the
 * selection belongs to the caller, which marks the chosen item and supplies a choose function for
 * each one. A tap does not call choose directly but hands it to the sheet's close method through
 * the ref.
 */
import { type BottomSheetRef, ListItem, ListItemVariant, Text, TextColor } from '@nembra/design-system';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { strings } from '~/locales/i18n';

/**
 * The key must be unique within the list, as it identifies the row for React.
 */
export type Choice = { key: string; label: string; detail?: string; isSelected: boolean; choose(): void };

type ChoiceSheetProps = { title: string; choices: readonly Choice[]; onClose(): void };

/** A searchable list from which one item is chosen. It fills its parent. */
export function ChoiceSheet({ title, choices, onClose }: ChoiceSheetProps) {
  const sheet = useRef<BottomSheetRef>(null);
  const [query, setQuery] = useState('');
  const wanted = query.trim().toLowerCase();
  // Label and detail are searched as one string: "France" with "+33" is found by "fra", "+33" or
  // "ce +3". An empty query matches every choice.
  const found = choices.filter(({ label, detail = '' }) => `${label} ${detail}`.toLowerCase().includes(wanted));
  return (
    <TitledSheet
      ref={sheet}
      isTall
      title={title}
      onClose={onClose}
      top={<SearchTextField value={query} onChangeText={setQuery} placeholder={strings('deposit.search')} />}
    >
      <View role="radiogroup">
        {found.map(({ key, label, detail, isSelected, choose }) => (
          <ListItem
            key={key}
            variant={ListItemVariant.OneLine}
            isSelected={isSelected}
            title={label}
            value={detail}
            onPress={() => sheet.current?.onCloseBottomSheet(choose)}
          />
        ))}
      </View>
      {found.length === 0 ? <Text color={TextColor.TextAlternative}>{strings('deposit.nothing_found')}</Text> : null}
    </TitledSheet>
  );
}
