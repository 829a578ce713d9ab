/*
 * Checks that listeners hear only their own event, in the order they were added, until they are
 * removed. The same `addEventListener` serves the typed emitter and the platform's `EventTarget`.
 */
import { expect, it, vi } from "vitest";
import {
  addEventListener,
  addEventListenerOnce,
  createTypedEventEmitter,
} from "./event-emitter.ts";

it("tells the listeners of an event until they are removed", () => {
  const emitter = createTypedEventEmitter<{ added: [name: string, count: number]; gone: [] }>();
  const heard = vi.fn();
  const hearOf = (who: string) => (name: string, count: number) => heard(who, name, count);
  // Kept in a constant because `removeListener` compares functions by identity; a second
  // `hearOf("removed")` would not match.
  const removed = hearOf("removed");

  const remove = addEventListener(emitter, "added", hearOf("always"));
  addEventListenerOnce(emitter, "added", hearOf("once"));
  addEventListener(emitter, "gone", heard);
  emitter.once("added", removed);
  emitter.removeListener("added", removed);

  emitter.emit("added", "some-pod", 1);
  emitter.emit("added", "some-pod", 2);
  remove();
  // Removing twice does no harm, as the entry is already gone from the set.
  remove();
  emitter.emit("added", "some-pod", 3);

  expect(heard.mock.calls).toEqual([
    ["always", "some-pod", 1],
    ["once", "some-pod", 1],
    ["always", "some-pod", 2],
  ]);
});

it("listens to event targets as well", () => {
  const heard = vi.fn();
  const target = new EventTarget();
  const remove = addEventListener(target, "change", (event) => heard(event.type));

  target.dispatchEvent(new Event("change"));
  remove();
  target.dispatchEvent(new Event("change"));

  expect(heard.mock.calls).toEqual([["change"]]);
});
