/*
 * Turns one Activity item into a list row by reading the perps transaction that it carries and
 * laying out its texts, logo and amount. In privacy mode a mask replaces the amount and, except
 * for funding payments, the subtitle. Pressing the row opens the details of the same transaction.
 */
import { maskOf, SensitiveTextLength } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { ActivityListItemRow, type ActivityRowProps } from '~/components/UI/Activity';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { navigateToPerpsTransactionDetails } from '../history/navigateToPerpsTransactionDetails';
import { getRightContent } from '../history/PerpsTransactionItem';
import type { PerpsTransaction } from '../history/types';
import { PerpsAssetLogo } from '../parts/PerpsAssetLogo';

/** A trade, order or funding payment in Activity. */
export function PerpsActivityRow({ item, index }: ActivityRowProps) {
  const navigation = useNavigation<NavigationReference>();
  const isHidden = useSelector(selectPrivacyMode);
  // The cast checks nothing at runtime: it relies on mapPerpsTransaction, which stores the
  // transaction under raw.data.
  const transaction = (item.raw as { data: PerpsTransaction }).data;
  const { asset, subtitle, title, type } = transaction;
  const right = getRightContent(transaction);
  // The mask doesn't depend on the text, so its length tells nothing about the hidden figure.
  const hide = (text: string) => (isHidden ? maskOf(SensitiveTextLength.Short) : text);
  const open = useCallback(() => navigateToPerpsTransactionDetails(navigation, transaction), [navigation, transaction]);
  return (
    <ActivityListItemRow
      item={item}
      index={index}
      onPress={open}
      avatar={<PerpsAssetLogo symbol={asset} />}
      content={{
        title,
        subtitle: type === 'funding' ? subtitle : hide(subtitle),
        primaryAmount: right && (right.isAmount ? hide(right.text) : right.text),
        hasArrived: right?.isAmount === true && right.text.startsWith('+'),
      }}
    />
  );
}
