import { Box } from '../Box/Box';
import type { BoxProps } from '../Box/types';

/** A hairline where two kinds meet. */
export function SectionDivider({ twClassName = '', ...props }: BoxProps) {
  return <Box aria-hidden {...props} twClassName={`h-px self-stretch bg-border-muted ${twClassName}`} />;
}
