import { Box } from '../Box/Box';
import type { BoxProps } from '../Box/types';

/** A thin line between two sections. */
export function SectionDivider({ twClassName = '', ...props }: BoxProps) {
  return <Box aria-hidden {...props} twClassName={`h-px self-stretch bg-border-muted ${twClassName}`} />;
}
