import { Box, Skeleton } from '@nembra/design-system';

export function LoadingQuotes({ count = 3 }: { count?: number }) {
  return (
    <Box>
      {Array.from({ length: count || 3 }, (_, index) => index).map((row) => (
        <Box key={row} twClassName="h-18 flex-row items-center justify-between">
          <Skeleton height={20} width={120} />
          <Skeleton height={20} width={90} />
        </Box>
      ))}
    </Box>
  );
}
