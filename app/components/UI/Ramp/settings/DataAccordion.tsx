import { ListItem, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { Accordion } from '~/component-library/components/Accordions/Accordion';
import { strings } from '~/locales/i18n';

const BOX_HEIGHT = 320;

type DataAccordionProps<Item> = {
  title: string;
  items: readonly Item[];
  isLoading?: boolean;
  error?: string | null;
  children(item: Item, index: number): ReactNode;
};

/** A collapsible list of data, for developers. */
export function DataAccordion<Item>({ title, items, isLoading, error, children }: DataAccordionProps<Item>) {
  const tw = useTailwind();
  const status = isLoading
    ? strings('app_settings.fiat_on_ramp.headless_playground.loading')
    : error
      ? `${strings('app_settings.fiat_on_ramp.headless_playground.error')}: ${error}`
      : strings('app_settings.fiat_on_ramp.headless_playground.count', { count: items.length });
  return (
    <Accordion title={`${title} (${status})`} style={tw('py-2')}>
      {items.length === 0 ? (
        <Text color={TextColor.TextAlternative} twClassName="py-2">
          {strings('app_settings.fiat_on_ramp.headless_playground.no_data')}
        </Text>
      ) : (
        <ScrollView nestedScrollEnabled style={{ maxHeight: BOX_HEIGHT }} contentContainerStyle={tw('px-2')}>
          {items.map(children)}
        </ScrollView>
      )}
    </Accordion>
  );
}

export const DataRow = (row: { testID: string; title: string; isSelected: boolean; onPress(): void }) => (
  <ListItem variant="one-line" {...row} />
);

export function SelectedRow({ label, value }: { label: string; value: string | undefined }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row justify-between gap-4 py-1')}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {label}
      </Text>
      <Text variant={TextVariant.BodySm} twClassName="shrink">
        {value ?? '—'}
      </Text>
    </View>
  );
}

export const QuoteDetailLine = ({ label, value }: { label: string; value: string }) => (
  <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
    {label}: {value}
  </Text>
);
