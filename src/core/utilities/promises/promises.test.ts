/*
 * Checks choosing an answer by its place in a list, sorting settled outcomes, and calling a
 * function that is still promised.
 */
import { setTimeout } from "node:timers/promises";
import { expect, it } from "vitest";
import { deferAwait } from "./defer-await.ts";
import { firstAnswerOf, promise } from "./promises.ts";

it("the first answer in the list counts, not the fastest", async () => {
  const fail = async () => {
    throw new Error("some failure");
  };

  // The 7 comes 5 ms later than the 8 but stands before it, so it wins. The missing and the failed
  // answer before it are passed over.
  expect(await firstAnswerOf([undefined, fail(), setTimeout(5, 7), Promise.resolve(8)])).toBe(7);
  // Unlike `undefined`, null is an answer.
  expect(await firstAnswerOf([Promise.resolve(null), 1])).toBeNull();
  expect(await firstAnswerOf([undefined, fail()])).toBeUndefined();
});

it("parts settled promises into values and errors", async () => {
  const settled = await Promise.allSettled([1, Promise.reject("some-error"), 2]);

  expect(promise.fromAllSettled(settled)).toEqual({ values: [1, 2], errors: ["some-error"] });
});

it("a function to come is called once it is there, and stays the same", async () => {
  const promised = Promise.resolve((value: number) => value * 2);

  expect(await deferAwait(promised)(3)).toBe(6);
  expect(deferAwait(promised)).toBe(deferAwait(promised));
});
