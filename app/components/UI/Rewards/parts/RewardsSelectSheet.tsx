import { type BottomSheetRef, ListItem, ListItemVariant } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';

type Params = RouteParams[typeof RouteNames.MODAL.REWARDS_SELECT_SHEET];

/** Lets the user choose one of a few options, such as the tier of a leaderboard. */
export function RewardsSelectSheet() {
  const { goBack } = useNavigation();
  const { title, options, selectedValue, onSelect } = useParams<Params>();
  const sheet = useRef<BottomSheetRef>(null);
  const choose = (value: string) => sheet.current?.onCloseBottomSheet(() => onSelect?.(value));
  return (
    <TitledSheet ref={sheet} title={title} goBack={goBack}>
      {options.map(({ value, label, description }) => (
        <ListItem
          key={value}
          variant={description ? ListItemVariant.TwoLines : ListItemVariant.OneLine}
          title={label}
          description={description}
          isSelected={value === selectedValue}
          onPress={() => choose(value)}
          testID={`rewards-option-${value}`}
        />
      ))}
    </TitledSheet>
  );
}
