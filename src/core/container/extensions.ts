import type { Injectable } from "./alias.ts";
import { instancePurgeCallbackToken } from "./extension-tokens.ts";
import type { AnyFunction } from "./injection.ts";
import type { AnyToken } from "./injection-token.ts";
import type { Registration, Registry } from "./registry.ts";

export type Extensions = ReturnType<typeof createExtensions>;

/** Finds the decorators and callbacks that are registered in a container to change how it works. */
export const createExtensions = (
  registry: Registry,
  getInstance: (registration: Registration) => unknown,
) => {
  /** Those for the injectable itself, for the token it is registered on, or for one of its tags. */
  const getFor = (
    injectable: Injectable,
    token: AnyToken | undefined,
    kind: AnyToken,
  ): readonly AnyFunction[] => {
    const extensions = registry.getAllOn(kind);

    if (!extensions) {
      return [];
    }

    const isTarget = (target: unknown) =>
      target === injectable ||
      (injectable.tags?.includes(target) ?? false) ||
      isOrComesFrom(token, target);

    // Asked for everything that is registered, so nothing is made for those that have no extension.
    const found: AnyFunction[] = [];

    for (const extension of extensions) {
      if (isTarget(extension.token?.speciality)) {
        found.push(getInstance(extension) as AnyFunction);
      }
    }

    return found;
  };

  return {
    getFor,

    /** Calls every callback of a kind with the injectable and its token. */
    tell: (kind: AnyToken, { injectable, token }: Registration) => {
      for (const callback of Array.from(registry.getAllOn(kind) ?? [])) {
        (getInstance(callback) as AnyFunction)(injectable, token);
      }
    },

    tellPurged: ({ injectable, token }: Registration, instances: readonly unknown[]) => {
      for (const callback of getFor(injectable, token, instancePurgeCallbackToken)) {
        for (const instance of instances) {
          callback({ instance });
        }
      }
    },
  };
};

/** Whether a token is another one, or was specialised from it. */
const isOrComesFrom = (token: AnyToken | undefined, other: unknown) => {
  for (let ancestor = token; ancestor; ancestor = ancestor.specificTokenOf) {
    if (ancestor === other) {
      return true;
    }
  }

  return false;
};
