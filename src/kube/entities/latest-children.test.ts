/*
 * Runs main and a window together to check how the catalog treats a source marked
 * `onlyWhileWatched`. The test steers the source through two observables, one for the names and
 * one for whether the answer is whole, and counts how often it is computed. It is one continuous
 * story, in which each step builds on the state that the former left behind.
 */
import { autorun, computed, observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { loadableUnwrap } from "#core/utilities/reactive/loadable.ts";
import { result } from "#core/utilities/results/result.ts";
import { getApplicationStubForTesting } from "#testing/application-stub.ts";
import { flushPromises } from "#testing/time.ts";
import {
  createLoading,
  createUnknown,
  entitiesInjectionToken,
  entityApiVersion,
  entityDeclarationInjectionToken,
  entitySourceInjectionToken,
  rootEntity,
  watchForChildrenOfEntityInjectionToken,
} from "./contracts.ts";
import { entityAggregatorMainFeature } from "./main/feature.ts";
import { entityAggregatorRendererFeature } from "./page/feature.ts";

const accountKind = { apiVersion: entityApiVersion, kind: "Account" };

it("asks what is dear to ask only while a window looks, and goes on with the latest answer", async () => {
  // `undefined` means no answer yet and leads to the loading entity, while an empty array is an
  // answer: there is nothing.
  const names = observable.box<readonly string[] | undefined>(undefined, { deep: false });
  const isWhole = observable.box(true);
  let timesAsked = 0;

  const cloud = computed(() => {
    timesAsked++;

    const known = names.get()?.map((name) => ({ ...accountKind, metadata: { id: name, name } }));

    // Half an answer is what is known, followed by the unknown entity.
    return known ? [...known, ...(isWhole.get() ? [] : createUnknown())] : createLoading();
  });

  const cloudFeature = getFeature({
    id: "cloud",
    register: (di) =>
      di.register(
        getInjectable({
          id: "account",
          injectionToken: entityDeclarationInjectionToken,
          instantiate: () => ({
            ...accountKind,
            subKind: "leaf" as const,
            transformAndValidateSpec: () => result.ok(),
          }),
        }),
        getInjectable({
          id: "accounts",
          injectionToken: entitySourceInjectionToken,
          instantiate: () => ({
            forParentEntityKind: rootEntity,
            onlyWhileWatched: true,
            watchChildrenFor: () => cloud,
          }),
        }),
      ),
    dependencies: [entityAggregatorMainFeature],
  });
  const { mainDi, rendererDi, startApplication, restartApplication } = getApplicationStubForTesting(
    {
      mainFeatures: [cloudFeature],
      rendererFeatures: [entityAggregatorRendererFeature],
    },
  );
  // Leaves out the root, which comes first.
  const getNames = () =>
    loadableUnwrap(mainDi.inject(entitiesInjectionToken).get())
      .slice(1)
      .map(({ metadata }) => metadata.name);
  const answer = async (answered: readonly string[]) => {
    runInAction(() => names.set(answered));
    await flushPromises();
  };
  const look = async () => {
    const children = rendererDi.inject(watchForChildrenOfEntityInjectionToken)(
      rootEntity.metadata.uid,
    );
    // The autorun keeps the children observed, which is what counts as looking. Calling the
    // returned function ends it.
    const stop = autorun(() => children.get());
    await flushPromises();

    return stop;
  };

  await startApplication();
  // Nobody looks yet, so the source was not computed once, and not even the loading entity is
  // there.
  expect([getNames(), timesAsked]).toEqual([[], 0]);

  const stopLooking = await look();
  expect(getNames()).toEqual(["Loading..."]);
  await answer(["prod"]);
  expect(getNames()).toEqual(["prod"]);

  stopLooking();
  await flushPromises();
  // The source moves on unwatched, so the catalog stays with "prod".
  await answer(["prod", "staging"]);
  expect(getNames()).toEqual(["prod"]);

  // The source has "staging" by now, so "prod" alone shows that the kept answer is what survives
  // the restart.
  await restartApplication();
  await flushPromises();
  expect(getNames()).toEqual(["prod"]);

  // This time the looking is not stopped, since the steps below need a source that is being asked.
  await look();
  expect(getNames()).toEqual(["prod", "staging"]);

  // Half an answer takes nothing away, and none doesn't either.
  runInAction(() => isWhole.set(false));
  await answer(["test"]);
  expect(getNames().toSorted()).toEqual(["prod", "staging", "test"]);
  // An empty list with the unknown entity takes nothing away. Once the same empty list counts as
  // whole, everything goes.
  await answer([]);
  expect(getNames()).toHaveLength(3);
  runInAction(() => isWhole.set(true));
  await flushPromises();
  expect(getNames()).toEqual([]);
});
