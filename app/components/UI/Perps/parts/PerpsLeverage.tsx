import { Tag } from '@nembra/design-system';

/** A market's maximum leverage, such as "40x". */
export function PerpsLeverage({ maxLeverage, testID = 'perps-leverage' }: { maxLeverage: string; testID?: string }) {
  return (
    <Tag twClassName="self-center" testID={testID}>
      {maxLeverage}
    </Tag>
  );
}
