import { KeyValueRow as DrawnRow } from '@nembra/design-system';
import { memo } from 'react';
import { TextColor, TextVariant } from '../../Texts/Text';
import { KeyValueField } from './KeyValueField';
import type { KeyValueRowProps } from './types';

/** A row with a label at the start and its value at the end. */
export const KeyValueRow = memo(function KeyValueRow({ field, value, style }: KeyValueRowProps) {
  return (
    <DrawnRow
      style={style}
      keyLabel={<KeyValueField {...field} color={TextColor.Alternative} />}
      value={<KeyValueField {...value} variant={TextVariant.BodyMDMedium} />}
    />
  );
});
