import { type BottomSheetRef, Button, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { Checkbox } from '~/component-library/components/Form/Checkbox';
import { strings } from '~/locales/i18n';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { getPeriod, type MAPickerParams, MOVING_AVERAGES } from './movingAverages';

/** Lets the user choose the moving averages of a chart. */
export function MAPickerSheet() {
  const tw = useTailwind();
  const navigation = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  const { selectedMAs, onDone } = useParams<MAPickerParams>();
  const [chosen, setChosen] = useState<readonly string[]>(selectedMAs);
  const toggle = (name: string) =>
    setChosen(chosen.includes(name) ? chosen.filter((other) => other !== name) : [...chosen, name]);
  const done = () => onDone(MOVING_AVERAGES.filter((name) => chosen.includes(name)));
  return (
    <TitledSheet
      ref={sheet}
      title={strings('advanced_chart.moving_averages')}
      goBack={() => goBackIfFocused(navigation)}
      footer={
        <Button isFullWidth onPress={() => sheet.current?.onCloseBottomSheet(done)}>
          {strings('advanced_chart.done')}
        </Button>
      }
    >
      <View style={tw('gap-5 py-2')}>
        {MOVING_AVERAGES.map((name) => (
          <Checkbox
            key={name}
            label={strings('advanced_chart.average_of', { count: getPeriod(name) })}
            isChecked={chosen.includes(name)}
            onPress={() => toggle(name)}
          />
        ))}
      </View>
    </TitledSheet>
  );
}
