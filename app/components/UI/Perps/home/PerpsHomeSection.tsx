import {
  ActionListItem,
  type IconName,
  SectionDivider,
  SectionHeader,
  TextButton,
  useTailwind,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { strings } from '~/locales/i18n';
import { PerpsHomeSectionTestIds } from '../testIds';

export type PerpsHomeSectionEntry = {
  key: string;
  visible: boolean;
  content: ReactNode;
  onLayout?: (event: LayoutChangeEvent) => void;
};

/** The sections that have something to show, each below a hairline. */
export function PerpsHomeSectionList({ sections }: { sections: readonly PerpsHomeSectionEntry[] }) {
  return sections.map(({ key, visible, content, onLayout }) =>
    visible ? (
      <View key={key}>
        <SectionDivider testID="perps-home-section-divider" />
        <View testID={`perps-home-section-${key}`} onLayout={onLayout}>
          {content}
        </View>
      </View>
    ) : null,
  );
}

export type PerpsHomeSectionFrameProps = {
  title: string;
  /** Leads to all of it. */
  action?: { label: string; onPress: () => void };
  children: ReactNode;
};

export function PerpsHomeSectionFrame({ title, action, children }: PerpsHomeSectionFrameProps) {
  const tw = useTailwind();
  return (
    <View style={tw('py-3')}>
      <SectionHeader
        title={title}
        endAccessory={
          action ? (
            <TextButton
              onPress={action.onPress}
              accessibilityLabel={`${title}, ${action.label}`}
              testID={PerpsHomeSectionTestIds.ACTION_BUTTON}
            >
              {action.label}
            </TextButton>
          ) : null
        }
      />
      {children}
    </View>
  );
}

export type PerpsMoreItem = { label: string; startIconName: IconName; onPress: () => void; testID: string };

/** What else there is to perps. */
export function PerpsMoreSection({
  items,
  testID = 'perps-more-section',
}: {
  items: readonly PerpsMoreItem[];
  testID?: string;
}) {
  return (
    <View testID={testID}>
      <SectionHeader title={strings('homepage.sections.more.title')} />
      {items.map(({ label, startIconName, onPress, testID: key }) => (
        <ActionListItem key={key} label={label} iconName={startIconName} onPress={onPress} testID={key} />
      ))}
    </View>
  );
}
