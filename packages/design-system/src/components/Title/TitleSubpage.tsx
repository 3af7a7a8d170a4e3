import type { ReactNode } from 'react';
import { BoxRow } from '../Box/BoxRow';
import { TextVariant } from '../Text/types';
import { TitleStandard, type TitleStandardProps } from './TitleStandard';

/** The title of an item's own page, with the item's picture before it. */
export function TitleSubpage({
  startAccessory,
  titleProps,
  ...props
}: TitleStandardProps & { startAccessory?: ReactNode }) {
  return (
    <BoxRow gap={4} startAccessory={startAccessory}>
      <TitleStandard
        gap={0}
        twClassName="shrink"
        titleProps={{ variant: TextVariant.HeadingMd, ...titleProps }}
        {...props}
      />
    </BoxRow>
  );
}
