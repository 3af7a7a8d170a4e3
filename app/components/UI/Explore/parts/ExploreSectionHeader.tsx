/*
 * Draws a section's title with an optional muted note and a button that opens the full list. The
 * button reports the tap together with the tab and the section before it calls the handler.
 */
import { SectionHeader, Text, TextButton, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { trackExploreInteracted } from '~/components/UI/Trending';
import { strings } from '~/locales/i18n';

export type ExploreSectionHeaderProps = {
  title: string;
  /** Muted text after the title, such as the period of the figures. */
  note?: string;
  /** Without it, the section already shows everything. */
  onViewAll?: () => void;
  /**
   * Belongs to the button, not to the header, so it appears nowhere without `onViewAll`.
   */
  testID?: string;
  tabName: string;
  sectionName: string;
};

/**
 * `place` collects the tab and section names, which are used only for reporting.
 */
export function ExploreSectionHeader({ title, note, onViewAll, testID, ...place }: ExploreSectionHeaderProps) {
  const tw = useTailwind();
  // The tap is reported first, so the event is sent before the handler can navigate away.
  const viewAll = () => {
    trackExploreInteracted({
      interaction_type: 'section_see_all_tapped',
      tab_name: place.tabName,
      section_name: place.sectionName,
    });
    onViewAll?.();
  };
  // Title and note may wrap onto further lines beside the button. The button's spoken label adds
  // the title, since several sections on a screen can show the same visible text.
  return (
    <SectionHeader
      title={
        <View style={tw('shrink flex-row flex-wrap items-baseline gap-x-2')}>
          <Text variant={TextVariant.SectionHeading} accessibilityRole="header" style={{ flexShrink: 1 }}>
            {title}
          </Text>
          {note ? (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {note}
            </Text>
          ) : null}
        </View>
      }
      endAccessory={
        onViewAll ? (
          <TextButton onPress={viewAll} accessibilityLabel={`${strings('trending.view_all')} ${title}`} testID={testID}>
            {strings('trending.view_all')}
          </TextButton>
        ) : null
      }
    />
  );
}
