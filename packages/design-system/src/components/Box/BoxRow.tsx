import type { ReactNode } from 'react';
import type { TextProps } from '../Text/types';
import { Box } from './Box';
import { TextOrChildren } from './TextOrChildren';
import { BoxAlignItems, BoxFlexDirection, type BoxProps } from './types';

export type BoxRowProps = BoxProps & {
  textProps?: Partial<TextProps>;
  startAccessory?: ReactNode;
  endAccessory?: ReactNode;
};

export function BoxRow({ children, textProps, startAccessory, endAccessory, ...props }: BoxRowProps) {
  return (
    <Box flexDirection={BoxFlexDirection.Row} alignItems={BoxAlignItems.Center} gap={1} {...props}>
      {startAccessory}
      <TextOrChildren textProps={textProps}>{children}</TextOrChildren>
      {endAccessory}
    </Box>
  );
}
BoxRow.displayName = 'BoxRow';
