/*
 * Checks that a persistable keeps its values under a key made of its feature, its id and its
 * parameters, and stops following them once the feature is deregistered. A second test shows that
 * it can't be injected without a feature.
 */
import { observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { getFeature } from "#core/container/features/feature.ts";
import { deregisterFeature, registerFeature } from "#core/container/features/register-feature.ts";
import {
  getPersistableMapInjectableBunch,
  getPersistableSetInjectableBunch,
} from "#storage/persisted-state/persistables/contracts.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { getPersistedInjectionToken } from "../contracts.ts";
import { startInTest } from "./start-in-test.fixture.ts";

it("keeps what a feature declares apart from others, for as long as the feature is there", async () => {
  const { main, settle } = await startInTest({ userData: await createTemporaryFolder() });
  // Each table id gets a map of its own, which starts with a name width of 100.
  const widths = getPersistableMapInjectableBunch<string, number, [tableId: string]>()({
    id: "widths",
    defaultValue: { instantiate: () => async () => new Map([["name", 100]]) },
  });
  const feature = getFeature({ id: "My Feature", register: (di) => di.register(widths) });
  registerFeature(main, feature);

  const ofPods = await main.inject(widths.persistable, "pods");
  const ofNodes = await main.inject(widths.persistable, "nodes");
  runInAction(() => ofPods.set("name", 200));
  await settle();

  // Reaches the same value by its full key, past the feature, to show where it is kept and to
  // change it later from outside.
  const stored = await main
    .inject(getPersistedInjectionToken)(
      ["my-feature-3c52eb31", "widths", "pods"],
      observable.map<string, number>([], { deep: false }),
    )
    .promise();
  // The empty default is not used, as 200 is already there; the nodes keep their 100.
  expect([stored, ofPods, ofNodes].map((map) => map.get("name"))).toEqual([200, 200, 100]);

  deregisterFeature(main, feature);
  await settle();
  // The value itself lives on and can change, but the map of the feature that has gone must stay
  // at 200.
  runInAction(() => stored.set("name", 300));
  await settle();
  expect(ofPods.get("name")).toBe(200);
});

it("must belong to a feature", async () => {
  const { main } = await startInTest({ userData: await createTemporaryFolder() });
  const pinned = getPersistableSetInjectableBunch<string>()({ id: "pinned" });
  main.register(pinned);

  // Registering alone succeeds; it is injecting that throws, as only then is the scope needed for
  // the key.
  expect(() => main.inject(pinned.persistable)).toThrow(
    'Tried to inject persistable "pinned", but it is not registered by a feature. A persistable must be registered within a scope, which is what namespaces its storage.',
  );
});
