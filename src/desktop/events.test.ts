/*
 * Checks that `emit` goes on past a listener that throws, and hands its error to a microtask.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import { createEvents } from "./events.ts";

it("lets others hear what a listener fails at, and tells of that as of any uncaught error", () => {
  // The mocked function runs nothing, so the error stays in the recorded callback and can be
  // thrown below.
  const later = vi.spyOn(globalThis, "queueMicrotask").mockReturnValue();
  onTestFinished(() => later.mockRestore());
  const { on, emit } = createEvents<{ readonly news: string }>();
  const heard: string[] = [];
  on("news", () => {
    throw new Error("broken");
  });
  on("news", (news) => heard.push(news));

  emit("news", "rain");

  expect(heard).toEqual(["rain"]);
  expect(later.mock.calls[0]?.[0]).toThrow("broken");
});
