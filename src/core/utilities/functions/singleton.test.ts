/*
 * Checks that a singleton class keeps one instance until its reset, and that other ways of making
 * one throw.
 */
import { afterEach, expect, it } from "vitest";
import { Singleton } from "./singleton.ts";

class Registry extends Singleton {
  readonly name: string;

  constructor(name: string) {
    super();
    this.name = name;
  }
}

class Outer extends Singleton {
  /**
   * The field is initialised while `Outer` is still being constructed, so this nested creation is
   * refused.
   */
  readonly registry = Registry.createInstance("inner");
}

// Instances are kept at module level and would otherwise leak from one test into the next.
afterEach(() => Registry.resetInstance());

it("has one instance until it is reset", () => {
  expect(Registry.getInstance(false)).toBeUndefined();
  expect(() => Registry.getInstance()).toThrow("instance of Registry is not created");

  const registry = Registry.createInstance("first");
  expect(Registry.createInstance("second")).toBe(registry);
  expect(Registry.getInstance().name).toBe("first");

  Registry.resetInstance();
  expect(Registry.createInstance("second").name).toBe("second");
});

it("is made in no other way", () => {
  expect(() => new Registry("direct")).toThrow(
    "A singleton class must be created by createInstance()",
  );
  expect(() => Outer.createInstance()).toThrow(
    "Cannot create a second singleton (Registry) while creating a first (Outer)",
  );
  // The failed creation has cleared its marker, so a new one can begin.
  expect(Registry.createInstance("after a failure").name).toBe("after a failure");
});
