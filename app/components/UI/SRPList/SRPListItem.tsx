import {
  Box,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Text,
  TextButton,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { useState } from 'react';
import { ScrollView } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectAccountGroupsByKeyringId } from '~/selectors/phraseAccounts';
import { selectAvatarAccountType } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { AccountGroupItem } from './AccountGroupItem';
import { SRPListItemSelectorsIDs as IDs } from './testIds';

type SRPListItemProps = { name: string; keyringId: string; showArrowName: boolean; onPress: () => void };

/** A recovery phrase, with its name and its accounts. */
export function SRPListItem({ name, keyringId, showArrowName, onPress }: SRPListItemProps) {
  const tw = useTailwind();
  const groups = useSelector((state: RootState) => selectAccountGroupsByKeyringId(state, keyringId));
  const accountAvatarType = useSelector(selectAvatarAccountType);
  const [isOpen, setIsOpen] = useState(false);
  return (
    <Box twClassName="rounded-lg bg-alternative p-4" testID={`${IDs.SRP_LIST_ITEM}-${keyringId}`}>
      <Touchable
        accessibilityRole="button"
        accessibilityLabel={name}
        onPress={onPress}
        style={tw('min-h-11 flex-row items-center justify-between')}
      >
        <Text fontWeight={FontWeight.Medium} twClassName="shrink">
          {name}
        </Text>
        {showArrowName ? <Icon name="ArrowRight" size={IconSize.Sm} color={IconColor.IconAlternative} /> : null}
      </Touchable>
      <TextButton
        textProps={{ variant: TextVariant.BodySm }}
        aria-expanded={isOpen}
        twClassName="self-start"
        onPress={() => setIsOpen(!isOpen)}
        testID={`${IDs.SRP_LIST_ITEM_TOGGLE_SHOW}-${keyringId}`}
      >
        {strings(isOpen ? 'recovery_phrase.hide_accounts' : 'recovery_phrase.show_accounts', { count: groups.length })}
      </TextButton>
      {isOpen ? (
        <Box twClassName="mt-2 border-t border-muted pt-3">
          <ScrollView style={tw('max-h-50')} nestedScrollEnabled testID={IDs.SRP_LIST_ITEM_ACCOUNTS_LIST}>
            {groups.map((group) => (
              <AccountGroupItem key={group.id} accountGroup={group} accountAvatarType={accountAvatarType} />
            ))}
          </ScrollView>
        </Box>
      ) : null}
    </Box>
  );
}
