import { memo } from 'react';
import { type CardDrawingProps, CardFace } from './CardFace';

/** The metal card, in silver. Its mark leaves the lower right corner free for a button. */
export const MetalCardImage = memo(function MetalCardImage(props: CardDrawingProps) {
  return (
    <CardFace
      {...props}
      background={['#4A4E57', '#2A2D33', '#15171A']}
      ticks="#9BA1AC"
      bars={['#8F7BFF', '#4FC3F7', '#FFB36B', '#F2F4F7', '#A9AFBA']}
      markAt={{ x: 725, top: 225, height: 150 }}
    />
  );
});
