import { setTimeout } from "node:timers/promises";
import type { Page } from "playwright-core";

/** Milliseconds from what the user does until the page has been painted with something that it lacked. */
export const timeUntilPainted = async (page: Page, act: () => Promise<unknown>, selector: string, wanted: RegExp) => {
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
