import { ButtonIcon, ButtonIconSize, FilterButton, FilterButtonSize, useTailwind } from '@nembra/design-system';
import { ScrollView, View } from 'react-native';
import { withPlaces } from '~/component-library/withPlaces';
import { strings } from '~/locales/i18n';

export const PREDICT_SPORT_LINE_SELECTOR_TEST_IDS = {
  CONTAINER: 'predict-sport-line-selector',
  ARROW_LEFT: 'arrow-left',
  ARROW_RIGHT: 'arrow-right',
  LINE_PREFIX: 'line-',
} as const;
const ids = PREDICT_SPORT_LINE_SELECTOR_TEST_IDS;

type Props = { lines: readonly string[]; selected: number; onSelect: (index: number) => void; testID?: string };

/** Selects one of several lines. */
export function PredictSportLineSelector({ lines, selected, onSelect, testID = ids.CONTAINER }: Props) {
  const tw = useTailwind();
  const arrow = (step: -1 | 1) => (
    <ButtonIcon
      iconName={step < 0 ? 'ArrowLeft' : 'ArrowRight'}
      size={ButtonIconSize.Sm}
      isDisabled={!lines[selected + step]}
      accessibilityLabel={strings(step < 0 ? 'predict.line.previous' : 'predict.line.next')}
      onPress={() => onSelect(selected + step)}
      testID={step < 0 ? ids.ARROW_LEFT : ids.ARROW_RIGHT}
    />
  );
  return (
    <View style={tw('flex-row items-center gap-2')} testID={testID}>
      {arrow(-1)}
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        style={tw('flex-1')}
        contentContainerStyle={tw('grow justify-center gap-2')}
      >
        {/* Lines are not unique: both teams can have a market with the same handicap. */}
        {withPlaces(lines).map(({ item: line, key }, index) => (
          <FilterButton
            key={key}
            size={FilterButtonSize.Sm}
            isSelected={index === selected}
            onPress={() => onSelect(index)}
            testID={ids.LINE_PREFIX + line}
          >
            {line}
          </FilterButton>
        ))}
      </ScrollView>
      {arrow(1)}
    </View>
  );
}
