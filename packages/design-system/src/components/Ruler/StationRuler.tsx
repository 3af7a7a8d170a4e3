import { View } from 'react-native';
import { TextColor } from '../Text/types';
import { ProgressRuler, type RulerTone } from './ProgressRuler';
import { RulerLabels } from './RulerLabels';

const TICKS = 60;

export type StationRulerProps = {
  /** At least two, evenly spaced. */
  stations: readonly string[];
  /** The index of the current station; 1.5 is half way from the second to the third. */
  position: number;
  tone?: RulerTone;
  /** For `RulerLabels`. */
  endShare?: number;
  /** Names the process for a screen reader, which also reads out the current station. */
  accessibilityLabel: string;
  testID?: string;
};

/** Progress along named stations, such as the states of an order. */
export function StationRuler({ stations, position, tone, endShare, accessibilityLabel, testID }: StationRulerProps) {
  const fields = Math.max(1, stations.length - 1);
  const reached = Math.min(fields, Math.max(0, position || 0));
  const present = Math.floor(reached);
  const ticksPerField = Math.max(1, Math.round(TICKS / fields));
  return (
    <View testID={testID} style={{ gap: 10 }}>
      <ProgressRuler
        // Rounded down, so that a station's tick is not highlighted before the station is reached.
        progress={Math.floor(reached * ticksPerField) / (fields * ticksPerField)}
        fields={fields}
        ticksPerField={ticksPerField}
        tone={tone}
        accessibilityLabel={accessibilityLabel}
        accessibilityValueText={stations[present]}
      />
      <RulerLabels
        labels={stations.map((text, index) => ({ at: index / fields, text, isPresent: index === present }))}
        presentColor={TextColor.TextDefault}
        endShare={endShare}
      />
    </View>
  );
}
