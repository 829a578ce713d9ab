import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { runInPage, startTestDesktop, type TestDesktop } from "./start-test-desktop.ts";

describe("a question to the user", () => {
  let desktop: TestDesktop;

  beforeAll(async () => {
    desktop = await startTestDesktop();
  });

  afterAll(() => desktop.stop());

  const question = { message: "Reload the window?", buttons: ["Wait", "Reload"], cancelButton: 0 };

  it("has a window of its own when there is none", async () => {
    const answer = desktop.ask(question);
    const page = await desktop.firstPage();
    // The box lies in a closed shadow root, so that only the keyboard reaches it from here.
    await page.waitForFunction("document.querySelector('desktop-modal')");
    // Whoever types elsewhere as it opens answers nothing.
    await page.waitForTimeout(800);
    await page.keyboard.press("Tab");
    // The answer closes the window, at times before the key is up again.
    await page.keyboard.press("Enter").catch(() => {});

    expect(await answer).toBe(1);
    await expect.poll(() => desktop.windows.all()).toHaveLength(0);
  });

  it("stands in the window it is about, unless that hangs", async () => {
    const window = await desktop.openPage();
    const taking = new AbortController();

    const inWindow = desktop.ask(question, { window, signal: taking.signal });
    const hasBox = "return document.querySelector('desktop-modal') !== null";
    await expect.poll(() => runInPage(window, hasBox)).toBe(true);
    expect(desktop.windows.all()).toHaveLength(1);
    taking.abort();
    expect(await inWindow).toBeUndefined();

    const notAnswering = new Promise((resolve) => window.on("notAnswering", resolve));
    runInPage(window, "for (;;);").catch(() => {});
    await notAnswering;
    const besideIt = desktop.ask(question, { window });
    await expect.poll(() => desktop.windows.all()[1]?.isAnswering()).toBe(true);
    await desktop.windows.all()[1]?.close();

    expect(await besideIt).toBe(0);
  });
});
