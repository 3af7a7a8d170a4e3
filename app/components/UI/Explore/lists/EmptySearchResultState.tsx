/*
 * Shows a centred title and description for a search without results. It has no props or state, so
 * the caller must decide when a search counts as empty.
 */
import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

export function EmptySearchResultState() {
  const tw = useTailwind();
  return (
    <View style={tw('items-center gap-1 px-6 py-12')} testID="empty-search-result-state">
      <Text variant={TextVariant.HeadingSm} accessibilityRole="header">
        {strings('trending.empty_search_result_state.title')}
      </Text>
      <Text color={TextColor.TextAlternative} style={tw('text-center')}>
        {strings('trending.empty_search_result_state.description')}
      </Text>
    </View>
  );
}
