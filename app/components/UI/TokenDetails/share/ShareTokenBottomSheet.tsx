/*
 * Derives a title, a place, an address and four stats from the token and its figures, and uses
 * them twice: joined as plain text, and drawn on the card that becomes the picture. The three
 * buttons copy the text, copy the picture or share the picture as a file. All of them run through
 * one wrapper, which closes the sheet after success, and after a failure logs the error, shows a
 * toast and leaves the sheet open for another try.
 */
import type { MarketData } from '@nembra/api-platform-client';
import { type BottomSheetRef, Button, ButtonRow, toast } from '@nembra/design-system';
import { useRef } from 'react';
import type { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { locale, strings } from '~/locales/i18n';
import { share } from '~/platform/share';
import { viewPicture } from '~/platform/view-picture';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { ClipboardHelper } from '~/util/clipboard';
import { AppLogger } from '~/util/logger';
import { formatMarketDetails } from '../facts/formatMarketDetails';
import { getShownContractAddress } from '../facts/getTokenDetails';
import type { Token } from '../useToken';
import { type ShareStat, ShareTokenCard } from './ShareTokenCard';
import { formatCompactCount, formatSharePrice } from './shareFigures';

export type ShareTokenBottomSheetProps = {
  token: Token;
  /**
   * Without figures the price is null like the other unknown stats: the card keeps a tile for it,
   * while the text leaves its line out.
   */
  figures?: MarketData;
  networkName: string;
  onClose: () => void;
};

/** Previews the token card, and shares it as text or as an image. */
export function ShareTokenBottomSheet({ token, figures, networkName, onClose }: ShareTokenBottomSheetProps) {
  const sheet = useRef<BottomSheetRef>(null);
  const card = useRef<View>(null);
  const currentCurrency = useSelector(selectCurrentCurrency);
  // The amounts are formatted as they come, without a conversion rate, so they must already be in
  // the current currency.
  const market = formatMarketDetails(figures ?? {}, { locale, currentCurrency, needsConversion: false });
  const stats: ShareStat[] = [
    {
      key: 'price',
      label: strings('token.price'),
      value: figures ? formatSharePrice(figures.price, currentCurrency) : null,
    },
    { key: 'market-cap', label: strings('token.market.marketCap'), value: market.marketCap },
    { key: 'volume', label: strings('token.market.totalVolume'), value: market.totalVolume },
    {
      key: 'supply',
      label: strings('token.market.circulatingSupply'),
      value: formatCompactCount(figures?.circulatingSupply),
    },
  ];
  // An empty name counts as missing and falls through to the symbol. The title also names the
  // image file.
  const title = token.name || token.symbol || strings('token.unknown');
  const place = strings('asset_overview.share.place', { symbol: token.symbol ?? title, network: networkName });
  const address = getShownContractAddress(token);
  // Lines without a value are dropped rather than left blank, so a native coin without figures is
  // shared as just its title and place.
  const text = [
    title,
    place,
    ...stats.flatMap(({ label, value }) => (value ? `${label}: ${value}` : [])),
    ...(address ? [`${strings('token.contract_address')}: ${address}`] : []),
  ].join('\n');

  // Wraps an action as a press handler. It awaits the action before closing, because the picture
  // is read from the card mounted inside this sheet.
  const handOn = (send: () => Promise<unknown>) => async () => {
    try {
      await send();
      sheet.current?.onCloseBottomSheet();
    } catch (error) {
      AppLogger.error(error, 'A token could not be shared');
      toast({ title: strings('asset_overview.share.failed'), severity: 'danger' });
    }
  };
  const copyPicture = async () => {
    // The ref is set by the time a button can be pressed, since the card is rendered together with
    // the footer. A rejected copy skips the success toast and ends in the wrapper's error toast.
    await viewPicture.copy(card.current!);
    toast({ title: strings('asset_overview.share.picture_copied'), severity: 'success' });
  };
  // The picture is read at the press, so it shows the card as it is then. A title such as "A/B
  // coin" gives the file name "A-B-coin.png".
  const sharePicture = async () =>
    share.file({
      name: `${fileNameOf(title)}.png`,
      mimeType: 'image/png',
      content: await viewPicture.read(card.current!),
    });
  const copyText = async () => {
    await ClipboardHelper.setString(text);
    toast({ title: strings('asset_overview.share.copied'), severity: 'success' });
  };

  return (
    <TitledSheet
      ref={sheet}
      title={strings('asset_overview.share.title')}
      onClose={onClose}
      footer={
        <>
          <ButtonRow>
            <Button variant="secondary" isFullWidth onPress={handOn(copyText)}>
              {strings('asset_overview.share.copy')}
            </Button>
            <Button variant="secondary" isFullWidth onPress={handOn(copyPicture)}>
              {strings('asset_overview.share.copy_picture')}
            </Button>
          </ButtonRow>
          <Button isFullWidth startIconName="Share" onPress={handOn(sharePicture)}>
            {strings('asset_overview.share.send')}
          </Button>
        </>
      }
    >
      <ShareTokenCard ref={card} token={token} title={title} place={place} address={address} stats={stats} />
    </TitledSheet>
  );
}

/** Anyone can name a token, so its name may contain path characters. */
const fileNameOf = (title: string) => title.replace(/[^\p{L}\p{N}]+/gu, '-').slice(0, 40) || 'token';
