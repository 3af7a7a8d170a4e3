import { Tag } from '@nembra/design-system';

/** How many times its margin a position may be worth, "40x". */
export function PerpsLeverage({ maxLeverage, testID = 'perps-leverage' }: { maxLeverage: string; testID?: string }) {
  return (
    <Tag twClassName="self-center" testID={testID}>
      {maxLeverage}
    </Tag>
  );
}
