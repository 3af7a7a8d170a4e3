/*
 * Checks in a browser that the rows stand in the document in the order of the data, even after the
 * list has reused or resized them. `list` builds the list in a box of fixed size, and `read`
 * returns the row texts in document order.
 */
import { Text, View } from 'react-native';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { RecycledList } from '.';

/**
 * The key is the text before the first line break, so 'Today' stays the same row when it gains
 * more lines.
 */
const list = (data: string[]) => (
  <View style={{ height: 400, width: 300 }}>
    <RecycledList
      data={data}
      keyExtractor={(row) => row.split('\n')[0]!}
      renderItem={({ item }) => <Text testID="row">{item}</Text>}
    />
  </View>
);
const read = () =>
  page
    .getByTestId('row')
    .elements()
    .map((row) => row.textContent);

it('keeps the document in visual order, whichever rows it reuses', async () => {
  const { rerender } = await render(list(['Pending', 'Sending', 'Today', 'Received']));
  await expect.poll(read).toEqual(['Pending', 'Sending', 'Today', 'Received']);
  // 'Today' moves from index 2 to 0 and 'Received' from 3 to 2, while the other two rows get new
  // content.
  await rerender(list(['Today', 'Sent', 'Received', 'Yesterday']));
  await expect.poll(read).toEqual(['Today', 'Sent', 'Received', 'Yesterday']);
});

it('can remove a row while another one grows', async () => {
  const grown = (data: string[]) => list(data.map((row) => (row === 'Today' ? 'Today\n\nand more' : row)));
  const { rerender } = await render(list(['Pending', 'Sending', 'Today']));
  await expect.poll(read).toEqual(['Pending', 'Sending', 'Today']);
  const cell = page.getByText('Today').element().parentElement!;
  const { offsetHeight } = cell;
  const observer = new ResizeObserver(() => {
    // An observer also fires when it starts, at the old height. The check skips that call, so
    // 'Pending' goes only once 'Today' has grown.
    if (cell.offsetHeight > offsetHeight) void rerender(grown(['Sending', 'Today']));
  });
  observer.observe(cell);
  await rerender(grown(['Pending', 'Sending', 'Today']));
  await expect.poll(read).toEqual(['Sending', 'Today\n\nand more']);
  observer.disconnect();
});
