/*
 * Sets finished content beside the grey blocks that hold its place while it loads, so that a jump
 * in size or position can be seen by eye. Nothing loads here, and both forms stay on view. The
 * blocks' sizes are written by hand: when a figure or a row changes its size, they have to be
 * adjusted too.
 */
import { AvatarToken, Figure, ListItem, Skeleton } from '@nembra/design-system';
import { SkeletonShell } from '~/component-library/components/SkeletonShell';
import { Sample } from './Sample';

export function SkeletonSection() {
  // The placeholder rows use the same ListItem as the real one, with a block in each slot. Their
  // title widths also serve as React keys and must differ. The second line is 14 narrower, so 80,
  // 60 and 66 give 66, 46 and 52.
  return (
    <>
      <Sample name="A figure, and what keeps its place">
        <Figure amount="$12,739.98" />
        <Skeleton height={64} width={250} />
      </Sample>
      <Sample name="A row, and what keeps its place">
        <ListItem
          avatar={<AvatarToken name="Ethereum" size="lg" />}
          title="Ethereum"
          description="1.4081 ETH"
          value="$4,803.03"
          subvalue="+3.18%"
        />
        {[80, 60, 66].map((width) => (
          <ListItem
            key={width}
            avatar={<Skeleton width={40} height={40} twClassName="rounded-full" />}
            title={<Skeleton width={width} height={24} />}
            description={<Skeleton width={width - 14} height={20} />}
            value={<Skeleton width={66} height={24} />}
            subvalue={<Skeleton width={45} height={20} />}
          />
        ))}
      </Sample>
      <Sample name="A card">
        <Skeleton height={120} />
      </Sample>
      <Sample name="A block in its shell">
        <SkeletonShell>
          <Skeleton height={80} />
          <Skeleton width="40%" />
        </SkeletonShell>
      </Sample>
      <Sample name="Parts of a width">
        <Skeleton width="60%" />
        <Skeleton width="100%" height={20} />
      </Sample>
    </>
  );
}
