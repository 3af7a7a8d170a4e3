import {
  AvatarFavicon,
  ButtonIcon,
  FontWeight,
  ListItem,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { removeBookmark } from '~/actions/bookmarks';
import { strings } from '~/locales/i18n';
import { selectFavicons } from '~/selectors/browser';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { getOrigin, toSecurePageUrl } from '~/util/browser';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import { extractDisplayUrl, type SiteData } from './siteTexts';

type ItemProps = { site: SiteData; onCardPress?: () => void };

/** Opens a listed site, and refuses any URL that is not a web page. */
function openSite({ url }: Pick<SiteData, 'url'>): void {
  const page = toSecurePageUrl(url);
  if (page) openInBrowser(page, { fromTrending: true });
}

function SiteLogo({ site }: { site: SiteData }) {
  const icon = useSelector(selectFavicons)[getOrigin(site.url) ?? ''];
  // The server of an image learns the IP address of everyone who loads it.
  const mayFetch = useSelector(selectBasicFunctionalityEnabled);
  const uri = mayFetch ? (site.logoUrl ?? icon) : undefined;
  return <AvatarFavicon name={site.name} src={site.logoSource ?? (uri ? { uri } : undefined)} size="lg" />;
}

export function SiteRowItem({ site, onCardPress }: ItemProps) {
  return (
    <ListItem
      avatar={<SiteLogo site={site} />}
      title={site.name}
      description={site.displayUrl}
      onPress={() => {
        onCardPress?.();
        openSite(site);
      }}
      testID={`site-row-${site.id}`}
    />
  );
}

/** A bookmarked page, with a button to remove the bookmark. */
export function FavoriteSiteRowItem({ site, onCardPress }: ItemProps) {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const { name, storedBookmarkUrl: url } = site;
  // The button stands beside the row, because a screen reader cannot reach a button within a button.
  return (
    <View style={tw('flex-row items-center gap-4')}>
      <View style={tw('flex-1')}>
        <SiteRowItem site={site} onCardPress={onCardPress} />
      </View>
      {url ? (
        <ButtonIcon
          iconName="StarFilled"
          accessibilityLabel={strings('autocomplete.remove', { name })}
          onPress={() => dispatch(removeBookmark({ url }))}
          twClassName="-mr-2"
          testID={`favorite-remove-${site.id}`}
        />
      ) : null}
    </View>
  );
}

export function SiteTile({ site, onCardPress }: ItemProps) {
  const tw = useTailwind();
  return (
    <Touchable
      onPress={() => {
        onCardPress?.();
        openSite(site);
      }}
      style={tw('w-32 gap-3 rounded-2xl bg-muted p-4')}
      pressedStyle={tw('bg-background-muted-pressed')}
      testID={`site-tile-${site.id}`}
    >
      <SiteLogo site={site} />
      <Text fontWeight={FontWeight.Medium} numberOfLines={1}>
        {site.name}
      </Text>
      <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative} numberOfLines={1}>
        {site.displayUrl || extractDisplayUrl(site.url)}
      </Text>
    </Touchable>
  );
}
