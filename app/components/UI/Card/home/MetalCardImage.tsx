import { memo } from 'react';
import { type CardDrawingProps, CardFace } from './CardFace';

/** The metal card, in silver, with its mark near the lower right corner. */
export const MetalCardImage = memo(function MetalCardImage(props: CardDrawingProps) {
  return (
    <CardFace
      {...props}
      background={['#4A4E57', '#2A2D33', '#15171A']}
      ticks="#9BA1AC"
      bars={['#8F7BFF', '#4FC3F7', '#FFB36B', '#F2F4F7', '#A9AFBA']}
      markAt={{ x: 690, top: 330, height: 150 }}
    />
  );
});
