import type { Injectable } from "./alias.ts";
import { instancePurgeCallbackToken } from "./extension-tokens.ts";
import type { AnyFunction } from "./injection.ts";
import { type AnyToken, getAncestors } from "./injection-token.ts";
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

    const targets = new Set<unknown>([
      injectable,
      ...getAncestors(token),
      ...(injectable.tags ?? []),
    ]);

    return Array.from(extensions)
      .filter((extension) => targets.has(extension.token?.speciality))
      .map((extension) => getInstance(extension) as AnyFunction);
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
