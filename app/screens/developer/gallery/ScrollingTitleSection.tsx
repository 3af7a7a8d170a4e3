/*
 * Ties a title in a scrolling list of twenty contacts to the bar above it. The list does the
 * scrolling, so Screen's own is turned off.
 */
import {
  Box,
  HeaderStandardAnimated,
  ListItem,
  Screen,
  TitleStandard,
  useHeaderStandardAnimated,
} from '@nembra/design-system';
import Animated from 'react-native-reanimated';

const NAMES = Array.from({ length: 20 }, (_, index) => `Contact ${index + 1}`);

export function ScrollingTitleSection({ onBack }: { onBack: () => void }) {
  // The hook links the parts: the list reports its scrolling, the Box around the large title
  // reports its layout, and the remaining values go to the header. Leave out either handler and
  // the header lacks what it needs to follow the title.
  const { onScroll, onTitleLayout, ...position } = useHeaderStandardAnimated();
  return (
    <Screen isScrollable={false} header={<HeaderStandardAnimated {...position} title="Contacts" onBack={onBack} />}>
      <Animated.ScrollView onScroll={onScroll} showsVerticalScrollIndicator={false}>
        <Box onLayout={onTitleLayout}>
          <TitleStandard title="Contacts" bottomLabel="Scroll, and the title moves into the bar" />
        </Box>
        {NAMES.map((name) => (
          <ListItem key={name} title={name} />
        ))}
      </Animated.ScrollView>
    </Screen>
  );
}
