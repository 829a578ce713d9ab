/*
 * Puts the stylesheet and a marked button into a live document, and asks by hit testing whether a
 * click would reach the button during its animation and after it.
 */
import { expect, it, onTestFinished } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { notBeforeSeenStylesheet } from "./not-before-seen.ts";

it("takes no click for a decision that has just appeared under the pointer", async () => {
  const di = createContainer("window");
  di.register(notBeforeSeenStylesheet);
  const section = document.createElement("div");
  section.innerHTML = `
    <style>${di.inject(notBeforeSeenStylesheet).css}</style>
    <div data-for-user-alone="true"><button>Approve</button></div>`;
  onTestFinished(() => section.remove());
  document.body.append(section);

  const button = section.querySelector("button") as HTMLButtonElement;
  const { x, y } = button.getBoundingClientRect();
  // An element with pointer-events set to none is passed over here, so what lies behind the button
  // is found instead.
  const isUnderPointer = () => document.elementFromPoint(x + 5, y + 5) === button;

  expect(isUnderPointer()).toBe(false);
  await Promise.all(button.getAnimations().map((animation) => animation.finished));
  expect(isUnderPointer()).toBe(true);
});
