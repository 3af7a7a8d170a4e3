import { Text, View } from 'react-native';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { RecycledList } from '.';

const list = (data: string[]) => (
  <View style={{ height: 400, width: 300 }}>
    <RecycledList data={data} keyExtractor={(row) => row} renderItem={({ item }) => <Text testID="row">{item}</Text>} />
  </View>
);
const read = () =>
  page
    .getByTestId('row')
    .elements()
    .map((row) => row.textContent);

it('is read in the order in which it is drawn, whichever rows it reuses', async () => {
  const { rerender } = await render(list(['Pending', 'Sending', 'Today', 'Received']));
  await expect.poll(read).toEqual(['Pending', 'Sending', 'Today', 'Received']);
  await rerender(list(['Today', 'Sent', 'Received', 'Yesterday']));
  await expect.poll(read).toEqual(['Today', 'Sent', 'Received', 'Yesterday']);
});
