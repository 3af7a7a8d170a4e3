import { View } from 'react-native';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { NetworkBadge } from '../NetworkBadge';
import { BadgeContainer, type BadgeContainerProps } from '.';

type Case = Partial<BadgeContainerProps> & { side: number; badge: { x: number; y: number; side: number } };

it.each<Case>([
  { side: 36, badge: { x: 31, y: 5, side: 18 } },
  { side: 64, badgePosition: 'BottomLeft', anchorElementShape: 'Rectangular', badge: { x: 0, y: 64, side: 24 } },
  { side: 14, badgePosition: 'TopLeft', badge: { x: 2, y: 2, side: 8 } },
])('centres the badge of a picture of $side points on its corner', async ({ side, badge, ...props }) => {
  await render(
    <BadgeContainer {...props} badgeElement={<NetworkBadge name="Base" />} style={{ margin: 40 }}>
      <View testID="picture" style={{ width: side, height: side }} />
    </BadgeContainer>,
  );
  const picture = page.getByTestId('picture').element().getBoundingClientRect();
  const measure = () => {
    const { left, top, width } = page.getByTestId('badgenetwork').element().children[0]!.getBoundingClientRect();
    const [x, y, drawn] = [left + width / 2 - picture.left, top + width / 2 - picture.top, width].map(Math.round);
    return { x: Math.abs(x!), y: Math.abs(y!), side: drawn };
  };
  await expect.poll(measure).toEqual(badge);
});
