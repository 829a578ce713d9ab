import { setTimeout } from "node:timers/promises";
import type { Page } from "playwright-core";

/** Milliseconds from what the user does until the page has been painted with something that it lacked. */
export const timeUntilPainted = async (
  page: Page,
  act: () => Promise<unknown>,
  selector: string,
  wanted: RegExp,
) => {
  const shown = page.evaluate(
    async ([shownIn = "", pattern = ""]) => {
      const start = await new Promise<number>((done) => {
        for (const type of ["keydown", "pointerdown"]) {
          document.addEventListener(type, () => done(performance.now()), { capture: true });
        }
      });
      const getText = () => {
        const element = document.querySelector(shownIn);

        return element instanceof HTMLInputElement ? element.value : element?.textContent;
      };

      while (!new RegExp(pattern).test(getText() ?? "")) {
        await new Promise(requestAnimationFrame);
      }

      // A message comes after the painting that this frame ends with.
      await new Promise((done) => {
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = done;
        port2.postMessage(0);
      });

      return performance.now() - start;
    },
    [selector, wanted.source],
  );
  // Until the page listens.
  await setTimeout(200);
  await act();

  return { overriddenDuration: await shown };
};

/** How long each frame takes while the user scrolls for so many milliseconds. The longest come last. */
export const timeFrames = async (page: Page, duration: number): Promise<readonly number[]> => {
  const frames = page.evaluate(async (lasting) => {
    const times = [performance.now()];

    while (performance.now() < (times[0] as number) + lasting) {
      times.push(await new Promise(requestAnimationFrame));
    }

    const durations = times.slice(2).map((end, index) => end - (times[index + 1] as number));

    return durations.toSorted((one, other) => one - other);
  }, duration);
  await page.mouse.move(800, 500);

  for (const end = Date.now() + duration; Date.now() < end; await setTimeout(15)) {
    await page.mouse.wheel(0, 100);
  }

  return frames;
};
