/*
 * Compares, for everything registered, the tokens it consumes with the number of registrations
 * related to them, and reports all mismatches in one error.
 */
import type { AnyToken, Cardinality } from "./injection-token.ts";
import type { Registry } from "./registry.ts";

const fits: Readonly<Record<Cardinality, (count: number) => boolean>> = {
  one: (count) => count === 1,
  "zero-or-one": (count) => count <= 1,
  "zero-or-many": () => true,
  "one-or-many": (count) => count >= 1,
};

/** Fails with everything that is consumed, but not registered as often as its token says. */
export const assertConsumptionsAreMet = (containerId: string, registry: Registry) => {
  const failures: string[] = [];

  for (const { id, injectable } of registry.all()) {
    for (const token of (injectable.consumptions ?? []) as readonly AnyToken[]) {
      const ids = Array.from(registry.getRelated(token), (related) => `"${related.id}"`);

      // Tokens without a cardinality are not checked. With "one" and two related registrations the
      // count is 2, so it fails and the message names both; with none it says "no registration".
      if (token.cardinality && !fits[token.cardinality](ids.length)) {
        failures.push(
          `"${id}" consumes "${token.id}" with cardinality "${token.cardinality}", but found ${ids.join(", ") || "no registration"}`,
        );
      }
    }
  }

  if (failures.length > 0) {
    throw new Error(
      `Tried to validate container "${containerId}", but not all consumptions are met:\n${failures.join("\n")}`,
    );
  }
};
