import {
  BoxRow,
  Button,
  ButtonIcon,
  CopyButton,
  KeyValueRow,
  Screen,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { Nft } from '@nembra/nft-controller';
import { formatTokenQuantity } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { addFavoriteCollectible, removeFavoriteCollectible } from '~/actions/collectibles';
import { getNftName, NftMediaView, shortenTokenId } from '~/components/UI/NftMedia';
import { locale, strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { clipboard } from '~/platform/clipboard';
import { handleSendPageNavigation, InitSendLocation, toNftSendAsset } from '~/screens/Send';
import { selectIsFavoriteCollectible } from '~/selectors/collectibles';
import { selectConversionRateByChainId, selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import { selectNft, selectNftContractName, selectNftOwner } from '~/selectors/nftController';
import type { RootState } from '~/store/types';
import { renderShortAddress, toChecksumAddress } from '~/util/address';
import { getIntlDateTimeFormatter, getIntlNumberFormatter } from '~/util/intl';
import { useParams } from '~/util/navigation/navUtils';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import { getHostFromUrl } from '~/util/urls';
import { NftTestIds as ids } from '../testIds';
import { NftOptions } from './NftOptions';
import { getCurrentHighestBidValue, getValueInFormattedCurrency } from './values';

/** Details of one NFT, from its metadata and from marketplaces. */
export function NftDetails() {
  const tw = useTailwind();
  const { navigate, goBack } = useNavigation<NavigationReference>();
  const { collectible } = useParams<{ collectible: Nft }>();
  const listed = useSelector((state: RootState) => selectNft(state, collectible));
  const nft = listed ?? collectible;
  const [hasOptions, setHasOptions] = useState(false);
  const contractName = useSelector((state: RootState) => selectNftContractName(state, nft));
  const collectionName = nft.collection?.name || contractName;
  const isSendable = listed?.isCurrentlyOwned === true;

  function send(): void {
    handleSendPageNavigation(navigate, { location: InitSendLocation.NftDetails, asset: toNftSendAsset(nft) });
  }

  return (
    <View style={tw('flex-1')}>
      <Screen
        onBack={goBack}
        testID={ids.DETAILS}
        headerEndAccessory={
          <BoxRow gap={2}>
            <FavoriteButton nft={nft} />
            {listed ? (
              <ButtonIcon
                iconName="MoreHorizontal"
                size="lg"
                accessibilityLabel={strings('nft_details.options')}
                onPress={() => setHasOptions(true)}
                testID={ids.OPTIONS_BUTTON}
              />
            ) : null}
          </BoxRow>
        }
        footer={
          isSendable ? (
            <Button size="lg" isFullWidth onPress={send} testID={ids.SEND_BUTTON}>
              {strings('nft_details.send')}
            </Button>
          ) : null
        }
      >
        <NftMediaView
          collectible={nft}
          cover
          onPressColectible={() => navigate(RouteNames.NFT_DETAILS_FULL_IMAGE, { collectible: nft })}
        />
        <View style={tw('gap-1 py-5')}>
          <Text variant={TextVariant.HeadingMd} accessibilityRole="header">
            {getNftName(nft)}
          </Text>
          {collectionName ? <Text color={TextColor.TextAlternative}>{collectionName}</Text> : null}
          {nft.description ? <Description text={nft.description} /> : null}
        </View>
        <Facts nft={nft} />
        <Traits nft={nft} />
      </Screen>
      {hasOptions ? <NftOptions nft={nft} onClose={() => setHasOptions(false)} onRemoved={goBack} /> : null}
    </View>
  );
}

function FavoriteButton({ nft }: { nft: Nft }) {
  const dispatch = useDispatch();
  const owner = useSelector(selectNftOwner);
  const isFavorite = useSelector((state: RootState) => selectIsFavoriteCollectible(state, nft));
  const toggle = () => {
    const change = isFavorite ? removeFavoriteCollectible : addFavoriteCollectible;
    if (owner) dispatch(change(owner, nft.chainId, nft));
  };
  return (
    <ButtonIcon
      iconName={isFavorite ? 'StarFilled' : 'Star'}
      size="lg"
      accessibilityLabel={strings('nft_details.favorite')}
      aria-pressed={isFavorite}
      onPress={toggle}
      testID={ids.FAVORITE_BUTTON}
    />
  );
}

const LONG_TEXT = 160;

function Description({ text }: { text: string }) {
  const [isOpen, setOpen] = useState(false);
  const isLong = text.length > LONG_TEXT;
  return (
    <>
      <Text numberOfLines={isLong && !isOpen ? 3 : undefined} twClassName="pt-2">
        {text}
      </Text>
      {isLong && !isOpen ? (
        <TextButton onPress={() => setOpen(true)} twClassName="self-start">
          {strings('nft_details.show_more')}
        </TextButton>
      ) : null}
    </>
  );
}

function Facts({ nft }: { nft: Nft }) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const { address, balance, chainId, collection, lastSale, tokenId, topBid } = nft;
  const network = useSelector((state: RootState) => selectNetworkConfigurationByChainId(state, chainId));
  const conversionRate = useSelector((state: RootState) => selectConversionRateByChainId(state, chainId));
  const currency = useSelector(selectCurrentCurrency);
  const ticker = network?.nativeCurrency ?? '';
  const highestBid = getCurrentHighestBidValue(nft, ticker);
  const inCurrency = (price: { native: string; usd?: number }) =>
    getValueInFormattedCurrency(price, { currency, conversionRate });
  const soldAt = lastSale?.timestamp;
  const saleValue = lastSale && inCurrency(lastSale);
  const { externalLink } = nft;
  const host = getHostFromUrl(externalLink);
  const isIdCut = shortenTokenId(tokenId) !== tokenId;
  const showTokenId = () =>
    navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: RouteNames.SHEET.SHOW_TOKEN_ID, params: { tokenId } });
  const facts = [
    { label: 'network', value: network?.name },
    { label: 'owned', value: balance },
    { label: 'highest_bid', value: topBid || collection?.topBid ? highestBid : undefined },
    {
      label: 'last_sale',
      value:
        lastSale &&
        [`${formatTokenQuantity(lastSale.native, locale)} ${ticker}`, saleValue].filter(Boolean).join(' · '),
    },
    {
      label: 'sold_on',
      value: soldAt && getIntlDateTimeFormatter(locale, { dateStyle: 'medium' }).format(new Date(soldAt)),
    },
    {
      label: 'collection_size',
      value: collection?.tokenCount && getIntlNumberFormatter(locale, {}).format(collection.tokenCount),
    },
  ] as const;

  return (
    <View style={tw('border-t border-muted pt-3')}>
      <KeyValueRow
        keyLabel={strings('nft_details.token_id')}
        value={
          isIdCut ? (
            <TextButton onPress={showTokenId} testID={ids.TOKEN_ID}>
              {shortenTokenId(tokenId)}
            </TextButton>
          ) : (
            tokenId
          )
        }
      />
      <KeyValueRow
        keyLabel={strings('nft_details.contract')}
        value={renderShortAddress(address)}
        valueEndAccessory={
          <CopyButton
            copyText={toChecksumAddress(address)}
            onCopy={(text) => clipboard.write(text)}
            accessibilityLabel={strings('nft_details.copy_contract')}
          />
        }
      />
      {host ? (
        <KeyValueRow
          keyLabel={strings('nft_details.website')}
          value={<TextButton onPress={() => openInBrowser(externalLink)}>{host}</TextButton>}
        />
      ) : null}
      {facts.map(({ label, value }) =>
        value ? <KeyValueRow key={label} keyLabel={strings(`nft_details.${label}`)} value={value} /> : null,
      )}
    </View>
  );
}

function Traits({ nft: { attributes = [] } }: { nft: Nft }) {
  const tw = useTailwind();
  if (attributes.length === 0) return null;
  const keyed = attributes.map((trait, index) => ({ ...trait, key: `${index} ${trait.traitType}` }));
  return (
    <View style={tw('gap-3 pt-5')}>
      <Text variant={TextVariant.HeadingSm} accessibilityRole="header">
        {strings('nft_details.traits')}
      </Text>
      <View style={tw('flex-row flex-wrap gap-2')}>
        {keyed.map(({ key, traitType, value }) => (
          <View key={key} style={tw('rounded-xl bg-section px-3 py-2')}>
            <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
              {traitType}
            </Text>
            <Text variant={TextVariant.BodySm}>{value}</Text>
          </View>
        ))}
      </View>
    </View>
  );
}
