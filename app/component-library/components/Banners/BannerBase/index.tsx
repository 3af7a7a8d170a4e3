import { BannerBase as DrawnBanner } from '@nembra/design-system';
import { Button, ButtonSize, ButtonVariants } from '../../Buttons/Button';
import type { BannerBaseProps } from '../types';

/** A banner on a neutral background. */
export function BannerBase({ actionButtonProps, children, ...props }: BannerBaseProps) {
  return (
    <DrawnBanner {...props}>
      {children}
      <BannerAction {...actionButtonProps} />
    </DrawnBanner>
  );
}

export function BannerAction(props: Partial<NonNullable<BannerBaseProps['actionButtonProps']>>) {
  const { variant, label, onPress } = props;
  if (!variant || !onPress) return null;
  const size = variant === ButtonVariants.Link ? ButtonSize.Auto : ButtonSize.Sm;
  return (
    <Button size={size} {...props} variant={variant} label={label} onPress={onPress} style={[MARGIN, props.style]} />
  );
}

const MARGIN = { marginTop: 8 };
