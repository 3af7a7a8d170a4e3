/*
 * Shows one payment token with its balance and network, and starts a conversion from either
 * button. Both buttons go through open, which holds the shared busy and failure state: it sets
 * busy, awaits the chosen initiate function, logs and flags a failure, and then clears busy. The
 * error text under the row comes from that flag.
 */
import {
  Button,
  ButtonIcon,
  ButtonSize,
  ListItem,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TokenAvatar } from '~/components/UI/Tokens';
import { locale, strings } from '~/locales/i18n';
import type { PayToken } from '~/selectors/payTokens';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { AppLogger } from '~/util/logger';
import { initiateCustomConversion, initiateMaxConversion } from '../conversion/initiateConversion';
import { getNetworkName } from './getNetworkName';

/** A stablecoin that can be converted to kUSD, with one button for all of it and one for a part. */
export function ConversionTokenRow({ token }: { token: PayToken }) {
  const tw = useTailwind();
  const isPrivate = useSelector(selectPrivacyMode);
  // Shared by both buttons, so starting either conversion shows the first button as loading and
  // disables the second.
  const [isOpening, setIsOpening] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const { address, balance, chainId, image, symbol } = token;
  const network = getNetworkName(chainId);
  // Computed in privacy mode too, but the description then shows the network alone and the balance
  // stays off the screen.
  const amount = `${formatTokenQuantity(balance, locale)} ${symbol}`;
  // Takes a function rather than a promise, so that busy is set before the conversion begins and a
  // synchronous throw also lands in the catch.
  const open = async (begin: () => Promise<void>) => {
    setIsOpening(true);
    // Clears the message of an earlier attempt, so a retry starts without it.
    setHasFailed(false);
    try {
      await begin();
    } catch (error) {
      AppLogger.error(error, '[kUSD Conversion] Failed to initiate conversion');
      setHasFailed(true);
    }
    // Reached after success and failure alike, because the catch doesn't rethrow.
    setIsOpening(false);
  };
  return (
    <View>
      <ListItem
        isInteractive={false}
        avatar={<TokenAvatar address={address} chainId={chainId} name={symbol} image={image} size="md" />}
        title={symbol}
        description={isPrivate ? network : strings('pay.token_on_network', { symbol: amount, network })}
        endAccessory={
          <View style={tw('flex-row items-center gap-2')}>
            <Button
              size={ButtonSize.Sm}
              variant="secondary"
              isLoading={isOpening}
              accessibilityLabel={strings('earn.kusd_conversion.convert_all', { symbol })}
              onPress={() => void open(() => initiateMaxConversion(token))}
            >
              {strings('earn.kusd_conversion.max')}
            </Button>
            <ButtonIcon
              iconName="Edit"
              size="sm"
              isDisabled={isOpening}
              accessibilityLabel={strings('earn.kusd_conversion.convert_some', { symbol })}
              onPress={() => void open(() => initiateCustomConversion({ preferredPaymentToken: token }))}
              twClassName="rounded-xl bg-muted"
            />
          </View>
        }
      />
      {hasFailed ? (
        <Text variant={TextVariant.BodySm} color={TextColor.ErrorDefault}>
          {strings('earn.kusd_conversion.not_begun')}
        </Text>
      ) : null}
    </View>
  );
}
