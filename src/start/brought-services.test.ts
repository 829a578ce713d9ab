/*
 * Checks that the features of the main process and of the page register the services that their
 * code injects. Before the tests, the modules are loaded and their declarations read into maps
 * that the helpers share. A feature leads to its dependencies and its injectables, an injectable
 * to the key of its declaration, and that key to what the code needs. The tests compare these
 * needs with what is registered, for a whole process and for each feature by itself, and look at
 * which features declare rows late.
 */
import { globSync } from "node:fs";
import { beforeAll, expect, it, vi } from "vitest";
import { sortChildrenHandlerRegistrationInjectionToken } from "#catalog/entities/contracts.ts";
import type { Injectable } from "#core/container/alias.ts";
import { isInjectable } from "#core/container/alias.ts";
import { getInjectablesOf, isInjectableBunch, type Registrable } from "#core/container/bunch.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { isFeature } from "#core/container/features/feature.ts";
import { type AnyToken, isInjectionToken } from "#core/container/injection-token.ts";
import { entityDeclarationInjectionToken } from "#kube/entities/contracts.ts";
import {
  type Declaration,
  type DeclarationKey,
  readDeclarations,
} from "#testing/main/injections.ts";

type Module = Readonly<Record<string, unknown>>;

/**
 * Of src/start only files ending in "features.ts" stay: main/main.ts drops out, while
 * main/features.ts becomes "/src/start/main/features.ts". The leading slash matters, as the
 * lookups in the maps use paths of that form.
 */
const files = globSync("src/*/**/*.{ts,tsx}")
  .filter((file) => !/^src\/(?:desktop|testing)\/|\.(?:test|bench|fixture)\./.test(file))
  .filter((file) => !file.startsWith("src/start/") || file.endsWith("features.ts"))
  .map((file) => `/${file}`);

/** Nothing for what only runs in a page, and so is no feature. */
const load = (file: string): Promise<Module> =>
  import(file).catch((error) => {
    // A feature file that can't be loaded must fail the run, since its features would otherwise
    // just be absent from the checks. Other files count as modules without exports.
    if (/features?\.ts$/.test(file) && !file.startsWith("/src/extensions/kit/")) {
      throw error;
    }

    return {};
  });

/** Features that get something of others which they can't depend on: the packages of those import theirs. */
const servedByImporters = [
  "cluster-menus",
  "cluster-preferences",
  "deleting-cluster-main",
  "entity-source-kubernetes-resource",
  "ostrel-platform-client-renderer",
  "survey-renderer-feature",
];

/**
 * Tells the files that belong to one process from those that lie beside both, for the test of
 * single features.
 */
const isProcess = /\/(?:main|page)\//;

/** What a process is started with, and so no feature has. */
const givenAtStart = [
  "ask-main",
  "container-of-window",
  "early-start",
  "main-process",
  "modules-of-node-for-packages",
  "page-services",
  "platform-facts",
  "served-packages",
];

/** What features of both processes inject, and only do in windows. */
const usedInWindows = ["map-comparator", "namespaces-to-fetch"];

/** The features on which others count without saying so. */
const getGround = (process: string, modules: ReadonlyMap<string, Module>) => {
  const areas = process === "main" ? ["shell"] : ["shell", "ui"];
  const { ostrelCoreMainFeature, ostrelCoreRendererFeature } =
    modules.get(`/src/start/${process}/features.ts`) ?? {};

  // Takes whichever of the two core features the process exports, and the features of the areas.
  // The filter drops what is undefined or no feature.
  return [
    ostrelCoreMainFeature ?? ostrelCoreRendererFeature,
    ...areas.flatMap((area) =>
      Object.values(modules.get(`/src/${area}/${process}/feature.ts`) ?? {}),
    ),
  ].filter(isFeature);
};

/**
 * The set is both the result and the guard: a feature already in it isn't entered again, so shared
 * or circular dependencies end. The given features are part of the result.
 */
const withDependencies = (features: readonly Feature[], found = new Set<Feature>()) => {
  for (const feature of features) {
    if (!found.has(feature)) {
      found.add(feature);
      withDependencies(feature.dependencies ?? [], found);
    }
  }

  return found;
};

/**
 * Runs the registration against a bare object that only collects what it is given, so no container
 * is filled and nothing is instantiated.
 */
const getRegistered = (feature: Feature): readonly Injectable[] => {
  const registered: Registrable[] = [];
  feature.register({
    scopeIds: [feature.id],
    register: (...items: readonly Registrable[]) => void registered.push(...items),
  } as never);

  return getInjectablesOf(registered);
};

/** All that somebody may inject to get the injectable. */
const getNamesOf = (injectable: Injectable): readonly unknown[] => {
  // The token may also be a function of the scope; it is then called with no scope ids to get at
  // the token.
  const given = injectable.injectionToken as AnyToken | ((scope: object) => AnyToken) | undefined;
  const names: unknown[] = [injectable];
  let token = isInjectionToken(given) ? given : given?.({ scopeIds: [] });

  while (token) {
    names.push(token);
    token = token.specificTokenOf;
  }

  return names;
};

const modules = new Map<string, Module>();
const declarations = new Map<DeclarationKey, Declaration>();
/**
 * Leads from an injectable to the "file#name" under which it was first found.
 */
const declaredAt = new Map<unknown, DeclarationKey>();
const featureFiles = new Map<unknown, string>();

beforeAll(async () => {
  // Set before the imports, so that a module which creates a style sheet while it loads finds the
  // class.
  vi.stubGlobal(
    "CSSStyleSheet",
    class {
      replaceSync = () => {};
    },
  );

  // The imports run side by side, but Promise.all keeps the order of the files, so which file
  // counts as the first doesn't depend on loading times.
  for (const [file, module] of await Promise.all(
    files.map(async (file) => [file, await load(file)] as const),
  )) {
    modules.set(file, module);

    for (const [key, declaration] of readDeclarations(file)) {
      declarations.set(key, declaration);
    }

    for (const [name, value] of Object.entries(module)) {
      // The first file wins, so a later export of the same feature doesn't change where it
      // belongs.
      isFeature(value) && featureFiles.set(value, featureFiles.get(value) ?? file);

      for (const injectable of getInjectablesOf([value])) {
        // Bunches are opened here, so each injectable of a bunch points to the export that holds
        // the bunch.
        declaredAt.has(injectable) || declaredAt.set(injectable, `${file}#${name}`);
      }
    }
  }
});

/**
 * The key "/src/a.ts#b" gives the export b of that file, and "/src/a.ts#*" gives the module as a
 * whole. An unknown file gives undefined.
 */
const getValue = (key: DeclarationKey) => {
  const [file = "", name = ""] = key.split("#");
  const module = modules.get(file);

  return name === "*" ? module : module?.[name];
};

/** All features of a process, and those that they depend on. */
const getFeaturesOf = (process: string) =>
  withDependencies(
    [`/src/start/${process}/features.ts`, `/src/start/${process}/later-features.ts`]
      .flatMap((file) => Object.values(modules.get(file) ?? {}).flat())
      .filter(isFeature),
  );

/** What the code of a declaration injects that must be there, with all that it calls. */
const getNeeds = (start: DeclarationKey) => {
  const needs = new Set<AnyToken | Injectable>();
  // Serves as the queue and as the record of what was seen, so declarations that refer to each
  // other don't loop.
  const reached = new Set([start]);

  // A set also goes through what is added meanwhile.
  for (const key of reached) {
    const { references = [], injections = [] } = declarations.get(key) ?? {};

    for (const { from, fields } of injections) {
      // Follows the fields from the declared value: starting at spaceTab, the field "tabIsOpen"
      // leads to spaceTab.tabIsOpen. A missing step gives undefined, which is then no need.
      const alias = fields.reduce<unknown>(
        (value, field) => (value as Module | undefined)?.[field],
        getValue(from),
      );

      // A token whose cardinality starts with "zero" may go without any implementation, so it
      // isn't demanded.
      if (
        isInjectable(alias) ||
        (isInjectionToken(alias) && !alias.cardinality?.startsWith("zero"))
      ) {
        needs.add(alias);
      }
    }

    for (const reference of references) {
      const value = getValue(reference);

      // Only plain code, such as functions and components, is followed further. An injectable has
      // needs of its own, which are counted where it is registered.
      if (!isInjectable(value) && !isInjectableBunch(value) && !isInjectionToken(value)) {
        reached.add(reference);
      }
    }
  }

  return needs;
};

it("registers whatever is declared to be injected", () => {
  // Both processes are taken together, so it is enough that one of them registers an injectable.
  const registered = new Set(
    ["main", "page"].flatMap((process) => [...getFeaturesOf(process)].flatMap(getRegistered)),
  );
  const forgotten = Array.from(declaredAt)
    .filter(([injectable]) => !registered.has(injectable as Injectable))
    .map(([, key]) => key)
    // The container brings its own by itself, and the rest is there for extensions.
    .filter(
      (key) =>
        !/^\/src\/(?:core\/container|extensions\/kit|resources\/lists\/item-list)\//.test(key),
    );

  expect(forgotten).toEqual([]);
});

it.each([
  ["main", [...givenAtStart, ...usedInWindows]],
  ["page", givenAtStart],
])("has somebody register each service that is injected in %s", (process, exceptions) => {
  const registered = [...getFeaturesOf(process)].flatMap(getRegistered);
  const provided = new Set([
    ...registered.flatMap(getNamesOf),
    // The container brings its own by itself.
    ...Array.from(modules)
      .filter(([file]) => file.startsWith("/src/core/container/"))
      .flatMap(([, module]) => Object.values(module)),
  ]);
  // An injectable without a known export gets the key "#", which leads to no declaration and so to
  // no needs.
  const missing = registered.flatMap((injectable) =>
    Array.from(getNeeds(declaredAt.get(injectable) ?? "#"))
      .filter((need) => !provided.has(need) && !exceptions.includes(need.id))
      .map((need) => `${injectable.id} injects "${need.id}"`),
  );

  expect([...new Set(missing)]).toEqual([]);
});

it("lets each feature bring the services that it injects, so that it can be switched on by itself", () => {
  const lacking = ["main", "page"].flatMap((process) => {
    const all = getFeaturesOf(process);
    // What the ground depends on is ground as well, and features need not name it.
    const ground = withDependencies(getGround(process, modules));
    // Several features may give the same token, so each name keeps a list.
    const providers = new Map<unknown, Feature[]>();

    for (const feature of all) {
      for (const name of getRegistered(feature).flatMap(getNamesOf)) {
        providers.set(name, [...(providers.get(name) ?? []), feature]);
      }
    }

    // A feature whose file isn't known also counts as lying beside the processes.
    const isBeside = (feature: Feature) => !isProcess.test(featureFiles.get(feature) ?? "");

    return Array.from(all)
      .filter((feature) => !ground.has(feature) && !servedByImporters.includes(feature.id))
      .flatMap((feature) => {
        const brought = withDependencies([feature]);

        return getRegistered(feature).flatMap((injectable) =>
          Array.from(getNeeds(declaredAt.get(injectable) ?? "#"))
            .filter((need) => {
              // A need that nobody gives isn't reported here, but by the test before. If F injects
              // T and only G gives it, F is reported when it doesn't reach G. It is let off when G
              // itself depends on F, or when F lies beside the processes and G belongs to one.
              const givers = providers.get(need) ?? [];

              return (
                !givers.some((giver) => brought.has(giver) || ground.has(giver)) &&
                // The rest is given by who depends on the feature, as the half of a process does.
                givers.some(
                  (giver) =>
                    !withDependencies([giver]).has(feature) &&
                    (isBeside(giver) || !isBeside(feature)),
                )
              );
            })
            .map(
              (need) =>
                `${feature.id} injects "${need.id}" and does not depend on ${providers.get(need)?.map(({ id }) => id)}`,
            ),
        );
      });
  });

  expect([...new Set(lacking)]).toEqual([]);
});

it("knows the places of all rows when a window is first drawn, so that none moves under the mouse later", () => {
  const { windowFeatures } = modules.get("/src/start/page/features.ts") ?? {};
  const first = withDependencies(windowFeatures as readonly Feature[]);
  // What remains are the features of the page that the first drawing doesn't wait for. They may
  // register anything but declarations of entities and handlers that sort children.
  const late = Array.from(getFeaturesOf("page"))
    .filter((feature) => !first.has(feature))
    .flatMap(getRegistered)
    .filter(({ injectionToken }) =>
      [entityDeclarationInjectionToken, sortChildrenHandlerRegistrationInjectionToken].includes(
        injectionToken as never,
      ),
    );

  expect(late.map(({ id }) => id)).toEqual([]);
});
