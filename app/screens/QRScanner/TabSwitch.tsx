import { FontWeight, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { useWindowDimensions, View } from 'react-native';
import { strings } from '~/locales/i18n';
import { QRTabSwitcherScreens } from './navigationDetails';

const TRACK = { width: 300, height: 40 };
const SEGMENT = { width: 146, height: 36 };

const TABS = [
  { screen: QRTabSwitcherScreens.Scanner, label: 'qr_scanner.scan_tab' },
  { screen: QRTabSwitcherScreens.Receive, label: 'qr_scanner.receive_tab' },
] as const;

/** The tab switch, at the same position above both tabs. */
export function TabSwitch({ selected, onSelect }: { selected: number; onSelect(screen: number): void }) {
  const tw = useTailwind();
  const top = useWindowDimensions().height * 0.05 + 70;
  return (
    <View
      accessibilityRole="tablist"
      style={[
        tw('absolute flex-row items-center justify-between self-center rounded-full bg-section px-0.5'),
        TRACK,
        { top },
      ]}
    >
      {TABS.map(({ screen, label }) => (
        <Touchable
          key={screen}
          accessibilityRole="tab"
          aria-selected={screen === selected}
          drawnSize={SEGMENT.height}
          onPress={() => onSelect(screen)}
          style={[tw('items-center justify-center rounded-full', screen === selected && 'bg-default'), SEGMENT]}
        >
          <Text
            variant={TextVariant.BodySm}
            fontWeight={FontWeight.Medium}
            color={screen === selected ? TextColor.PrimaryDefault : TextColor.TextAlternative}
            maxFontSizeMultiplier={1.5}
          >
            {strings(label)}
          </Text>
        </Touchable>
      ))}
    </View>
  );
}

/** Reserves space, so that a page's content starts below the switch. */
export function TabSwitchRoom() {
  return <View style={{ height: TRACK.height + 32 }} />;
}
