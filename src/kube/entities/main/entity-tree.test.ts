/*
 * Checks how main builds the catalog out of sources, declarations and statuses, without any
 * window. Each test gets a new container in which `Folder` and `Leaf` are declared, registers its
 * own sources and reads the resulting flat list. What the catalog logs is collected as well, since
 * entities that are left out show up there.
 */
import { computed, observable, runInAction } from "mobx";
import { beforeEach, expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { loadableUnwrap } from "#core/utilities/reactive/loadable.ts";
import { result } from "#core/utilities/results/result.ts";
import { recordLog } from "#testing/record-log.ts";
import {
  type ContributedEntity,
  descendantEntitiesInjectionToken,
  type EntitySource,
  entitiesInjectionToken,
  entityApiVersion,
  entityDeclarationInjectionToken,
  entitySourceInjectionToken,
  entityStatusSourceInjectionToken,
  rootEntity,
} from "../contracts.ts";
import { entityAggregatorMainFeature } from "./feature.ts";

/**
 * Both are replaced before each test. The helpers below read `di` when called, so they work on the
 * container of the running test.
 */
let di: Container;
let logged: string[];

const ofKind = (kind: string) => ({ apiVersion: entityApiVersion, kind });

const folder = (id: string): ContributedEntity => ({
  ...ofKind("Folder"),
  metadata: { id, name: id },
});

const leaf = (id: string): ContributedEntity => ({
  ...ofKind("Leaf"),
  metadata: { id, name: id },
});

/**
 * The source gets no `id` of its own, so the id of the injectable turns up as `sourceId` and in
 * the log.
 */
const addSource = (
  id: string,
  parentKind: string,
  watchChildrenFor: EntitySource["watchChildrenFor"],
) =>
  di.register(
    getInjectable({
      id,
      injectionToken: entitySourceInjectionToken,
      instantiate: () => ({ forParentEntityKind: ofKind(parentKind), watchChildrenFor }),
    }),
  );

const readEntities = () => loadableUnwrap(di.inject(entitiesInjectionToken).get());
const readIds = () => readEntities().map(({ metadata }) => metadata.id);

beforeEach(() => {
  di = createContainer("main");
  logged = [];
  registerFeature(di, loggerFeature, entityAggregatorMainFeature);
  recordLog(di, logged);

  for (const [kind, subKind] of [
    ["Folder", "folder"],
    ["Leaf", "leaf"],
  ] as const) {
    di.register(
      getInjectable({
        id: kind,
        injectionToken: entityDeclarationInjectionToken,
        instantiate: () => ({
          ...ofKind(kind),
          subKind,
          // The text "wrong" is the one spec that is refused. Others pass unchanged, a missing one
          // included.
          transformAndValidateSpec: (spec: unknown) =>
            spec === "wrong" ? result.error(new Error("some reason")) : result.ok(spec),
        }),
      }),
    );
  }
});

it("completes entities by their place and declaration, each after its parent", () => {
  addSource("folders", "Root", () => computed(() => [folder("a"), folder("b")]));
  // Asked for each folder by itself. The name of the leaf is made from the parent, which shows
  // which folder was handed in.
  addSource("leaves", "Folder", ({ entity }) =>
    computed(() => [leaf(`in-${entity.get().metadata.id}`)]),
  );

  // Children follow their parent directly, before its next sibling.
  expect(readIds()).toEqual(["root", "a", "in-a", "b", "in-b"]);

  const [, a, inA] = readEntities();
  // The source gave just the kind, id and name. The uid is made from the id, the source id and the
  // uid of the parent, so renaming "folders" would change it too.
  expect(a).toEqual({
    ...ofKind("Folder"),
    subKind: "folder",
    metadata: {
      id: "a",
      name: "a",
      // What users keep for it is found by this uid.
      uid: "4297d7d7-0b94-5794-b898-6ff7ba0f6128",
      parentId: rootEntity.metadata.uid,
      sourceId: "folders",
      labels: {},
    },
  });
  // The descendants start with the folder itself and leave out `b` and its leaf.
  expect(
    loadableUnwrap(di.inject(descendantEntitiesInjectionToken, a?.metadata.uid ?? "").get()),
  ).toEqual([a, inA]);
});

it("lets a source know the status that another feature gives to the parent", () => {
  const phase = observable.box("disconnected");
  addSource("folders", "Root", () => computed(() => [folder("a")]));
  // The source never sees the status source. It learns the phase through `entity` alone, so the
  // leaf depends on the catalog merging the status into the parent.
  addSource("leaves", "Folder", ({ entity }) =>
    computed(() => (entity.get().status?.phase === "connected" ? [leaf("b")] : [])),
  );
  di.register(
    getInjectable({
      id: "status",
      injectionToken: entityStatusSourceInjectionToken,
      instantiate: () => ({
        forEntityKind: ofKind("Folder"),
        watchForEntityStatus: () => computed(() => ({ phase: phase.get(), reason: "" })),
      }),
    }),
  );

  expect(readIds()).toEqual(["root", "a"]);
  // Nothing is registered anew in between: the changed phase has to reach the list through the
  // computeds.
  runInAction(() => phase.set("connected"));
  expect(readIds()).toEqual(["root", "a", "b"]);
});

it("leaves out what can't be shown, and goes on with the rest", () => {
  // Sources can fail at two points: this one when it is asked for something to watch, the next
  // when its computed is read. Neither may take "mixed" down with it.
  addSource("broken", "Root", () => {
    throw new Error("no idea");
  });
  addSource("also-broken", "Root", () =>
    computed(() => {
      throw new Error("no answer");
    }),
  );
  // Of these four one remains: the first has a kind that nobody declares, the second a refused
  // spec, and the last repeats the id of the third.
  addSource("mixed", "Root", () =>
    computed(() => [
      { ...leaf("of-unknown-kind"), kind: "Unknown" },
      { ...leaf("refused"), spec: "wrong" },
      { ...leaf("twice"), spec: "first" },
      { ...leaf("twice"), spec: "second" },
    ]),
  );

  // The first of two with the same id wins. The repetition is dropped without a line in the log.
  expect(readEntities().slice(1)).toMatchObject([{ metadata: { id: "twice" }, spec: "first" }]);
  expect(logged).toEqual([
    '[CATALOG]: The entity source "broken" failed: no idea',
    '[CATALOG]: The entity source "also-broken" failed: no answer',
    '[CATALOG]: Left out entities of the kind "Unknown@@@@entity.k8sostrel.dev/v1": nobody declares it',
    '[CATALOG]: Left out "refused" of the kind "Leaf@@@@entity.k8sostrel.dev/v1": its spec is refused: some reason',
  ]);
});

it("takes part also a source that comes about later", async () => {
  const source = Promise.withResolvers<EntitySource>();
  // The injectable gives a promise, so the source is not there yet at the first read, which has to
  // do without it.
  di.register(
    getInjectable({
      id: "late",
      injectionToken: entitySourceInjectionToken,
      instantiate: () => source.promise,
    }),
  );
  expect(readIds()).toEqual(["root"]);

  source.resolve({
    forParentEntityKind: rootEntity,
    watchChildrenFor: () => computed(() => [leaf("a")]),
  });
  // Gives those who already wait for the same promise their turn before the list is read again.
  await source.promise;

  expect(readIds()).toEqual(["root", "a"]);
});
