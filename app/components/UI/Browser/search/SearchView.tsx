import {
  AvatarFavicon,
  ButtonIcon,
  ListItem,
  SectionHeader,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { KeyboardAvoidingView, View } from 'react-native';
import { ScrollView } from 'react-native-gesture-handler';
import { useDispatch, useSelector } from 'react-redux';
import { removeBookmark } from '~/actions/bookmarks';
import { BrowserSearchSections, useSitesData } from '~/components/UI/Explore';
import { strings } from '~/locales/i18n';
import { selectBrowserBookmarksWithType, selectBrowserHistoryWithType, selectFavicons } from '~/selectors/browser';
import { getHost, getOrigin } from '~/util/browser';
import { deleteFavoriteTestId } from '../testIds';
import { type PageResult, searchPages, UrlAutocompleteCategory } from './searchPages';

const MAX_SITES = 3;
/** Addresses are never sent to the search service. */
const isAddress = (text: string) => /[:/]|\.\w/.test(text);

type SearchViewProps = { typed: string; onSelect(url: string): void };

/** Covers the page while the user types an address, and lists matching pages. */
export function SearchView({ typed, onSelect }: SearchViewProps) {
  const tw = useTailwind();
  const pages = [...useSelector(selectBrowserHistoryWithType), ...useSelector(selectBrowserBookmarksWithType)];
  const sections = searchPages(pages, typed);
  const { data: sites } = useSitesData(typed);
  return (
    <KeyboardAvoidingView behavior="padding" style={tw('absolute bottom-0 left-0 right-0 top-0 bg-default')}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={tw('px-6 pb-6')}>
        {sections.map(({ category, pages: found }) => (
          <View key={category}>
            <SectionHeader title={strings(`autocomplete.${category}`)} />
            {found.map((page) => (
              <PageRow key={`${category}-${page.url}-${page.name}`} page={page} onPress={() => onSelect(page.url)} />
            ))}
          </View>
        ))}
        {typed && sites.length > 0 ? (
          <View>
            <SectionHeader title={strings('trending.sites')} />
            {sites.slice(0, MAX_SITES).map(({ id, name, url }) => (
              <PageRow
                key={id}
                page={{ category: UrlAutocompleteCategory.Sites, name, url }}
                onPress={() => onSelect(url)}
              />
            ))}
          </View>
        ) : null}
        {sections.length === 0 && sites.length === 0 ? (
          <Text color={TextColor.TextAlternative} twClassName="pt-6">
            {strings(typed ? 'autocomplete.nothing_found' : 'autocomplete.nothing_yet')}
          </Text>
        ) : null}
        {typed && !isAddress(typed) ? <BrowserSearchSections text={typed} /> : null}
      </ScrollView>
    </KeyboardAvoidingView>
  );
}

function PageRow({ page, onPress }: { page: PageResult; onPress(): void }) {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const icon = useSelector(selectFavicons)[getOrigin(page.url) ?? ''];
  const host = getHost(page.url) ?? page.url;
  const name = page.name || host;
  return (
    <View style={tw('flex-row items-center gap-2')}>
      <View style={tw('min-w-0 flex-1')}>
        <ListItem
          variant="two-lines"
          startAccessory={<AvatarFavicon name={host} src={icon ? { uri: icon } : undefined} />}
          title={name}
          description={page.url.replace(/^https:\/\//, '').replace(/\/$/, '')}
          onPress={onPress}
        />
      </View>
      {page.category === UrlAutocompleteCategory.Favorites ? (
        <ButtonIcon
          iconName="Trash"
          accessibilityLabel={strings('autocomplete.remove', { name })}
          onPress={() => dispatch(removeBookmark(page))}
          testID={deleteFavoriteTestId(`${page.category}-${page.url}`)}
        />
      ) : null}
    </View>
  );
}
