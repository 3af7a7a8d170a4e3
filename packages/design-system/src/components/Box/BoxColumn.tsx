import type { ReactNode } from 'react';
import type { TextProps } from '../Text/types';
import { Box } from './Box';
import { TextOrChildren } from './TextOrChildren';
import { BoxFlexDirection, type BoxProps } from './types';

export type BoxColumnProps = BoxProps & {
  textProps?: Partial<TextProps>;
  topAccessory?: ReactNode;
  bottomAccessory?: ReactNode;
};

export function BoxColumn({ children, textProps, topAccessory, bottomAccessory, ...props }: BoxColumnProps) {
  return (
    <Box flexDirection={BoxFlexDirection.Column} {...props}>
      {topAccessory}
      <TextOrChildren textProps={textProps}>{children}</TextOrChildren>
      {bottomAccessory}
    </Box>
  );
}
BoxColumn.displayName = 'BoxColumn';
