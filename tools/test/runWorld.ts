import { backends, startLocalWorld } from 'local-world';

// Runs the local back ends of one page of screen tests, until the test run that has started this process ends.
const world = await startLocalWorld({});
process.once('disconnect', () => void world.stop().then(() => process.exit()));
process.send?.(world.url);
// The first request to a stand-in loads it, which can take a busy machine longer than the wallet waits. So load all of
// them while the page still loads the app.
for (const load of Object.values(backends)) await load();
