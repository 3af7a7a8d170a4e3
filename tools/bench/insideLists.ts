/** Runs in the page. Returns the milliseconds for a frame while the list scrolls down and up again. */
export async function scrollDownAndUp(list: Element): Promise<number> {
  const rounds = 4;
  const framesEachWay = 60;
  const nextFrame = () => new Promise(requestAnimationFrame);
  await nextFrame();
  const startedAt = performance.now();
  let farthest = 0;
  for (let way = 0; way < 2 * rounds; way++) {
    for (let frame = 0; frame < framesEachWay; frame++) {
      list.scrollTop += way % 2 === 0 ? 60 : -60;
      await nextFrame();
    }
    farthest = Math.max(farthest, list.scrollTop);
  }
  const frameMs = (performance.now() - startedAt) / (2 * rounds * framesEachWay);
  if (farthest < framesEachWay * 30) throw new Error(`The list has scrolled by ${farthest} points only`);
  return frameMs;
}
