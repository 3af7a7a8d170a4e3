import {
  ActionListItem,
  type IconName,
  SectionDivider,
  SectionHeader,
  TextButton,
  useTailwind,
} from '@nembra/design-system';
import { type ReactElement, type ReactNode, useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { strings } from '~/locales/i18n';
import { PerpsHomeSectionTestIds } from '../testIds';

export type PerpsHomeSectionEntry = {
  key: string;
  visible: boolean;
  content: ReactNode;
  onLayout?: (event: LayoutChangeEvent) => void;
};

/** Shows the sections that have content, with dividers between them. */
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
  /** Opens the full list. */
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

/** Shows the first rows of a list, and a button for the others. */
export function FirstFew({ most, children }: { most: number; children: readonly ReactElement[] }) {
  const [isWhole, setWhole] = useState(false);
  if (isWhole || children.length <= most) return children;
  return (
    <>
      {children.slice(0, most)}
      <TextButton onPress={() => setWhole(true)} twClassName="min-h-11 self-start">
        {strings('perps.home.show_more', { count: children.length - most })}
      </TextButton>
    </>
  );
}

export type PerpsMoreItem = { label: string; startIconName: IconName; onPress: () => void; testID: string };

/** Links to further perps features. */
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
