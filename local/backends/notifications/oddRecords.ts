/*
 * Builds list entries that a client must survive: values that are no records, records with a
 * missing or unusable part, and messages with extreme text or links. Each one starts from a
 * well-formed mock and changes one aspect, so a failure points to that aspect. The ids are fixed
 * and the entries are built anew on each call.
 */
import {
  createMockNotificationERC20Received,
  createMockNotificationERC20Sent,
  createMockNotificationEthReceived,
  createMockPlatformNotification,
} from '@nembra/notification-services-controller';

/** Records as a faulty or hijacked service could return them. */
export function oddRecords(): unknown[] {
  const coin = createMockNotificationEthReceived();
  const token = createMockNotificationERC20Received();
  const sent = createMockNotificationERC20Sent();
  // Keeps the token's name and other details and changes only its address, so only the address
  // tells it apart from the token in the mock.
  const fakeDollars = { ...sent.payload.data.token, address: '0x00000000000000000000000000000000000fa4e0' };
  const platform = createMockPlatformNotification();
  // Overrides single template fields; the rest, such as a link that the mock may have, stays.
  const saying = (id: string, template: object) => ({
    ...platform,
    id,
    template: { ...platform.template, ...template },
  });
  // The title repeats the id, so that the message can be recognised in a list.
  const linking = (id: string, link: string) => saying(id, { title: id, cta: { content: 'Open', link } });
  // The first two entries have no id to read. Among the links, one has the known host only in its
  // query and another has it as the beginning of a longer host, so only a comparison of the whole
  // parsed host tells them apart.
  return [
    null,
    'a record',
    { ...coin, id: 'unknown-kind', type: 'moon_landing' },
    { ...coin, id: 'no-payload', payload: undefined },
    { ...coin, id: 'no-date', created_at: 'yesterday' },
    { ...token, id: 'no-amount', payload: { ...token.payload, data: { ...token.payload.data, token: {} } } },
    // A scam token's contract can log transfers from any address.
    { ...sent, id: 'fake-token', payload: { ...sent.payload, data: { ...sent.payload.data, token: fakeDollars } } },
    saying('huge', { title: 'x'.repeat(100_000), body: '\u202e'.repeat(500) + 'y'.repeat(100_000) }),
    linking('script', 'javascript:alert(1)'),
    linking('look-alike', 'https://evil.example/?https://link.vornel.example/home'),
    linking('sub-domain', 'https://link.vornel.example.evil.example/home'),
    linking('plain-http', 'http://news.vornel.example/'),
  ];
}
