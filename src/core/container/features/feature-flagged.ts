import { computed, reaction } from "mobx";
import type { Injectable } from "../alias.ts";
import { getBlock } from "../blocking.ts";
import { getInjectableBunch } from "../bunch.ts";
import type { Changing, Di2 } from "../di.ts";
import {
  deregistrationDecoratorToken,
  instancePurgeCallbackToken,
  instantiationDecoratorToken,
  registrationDecoratorToken,
} from "../extension-tokens.ts";
import { getInjectable2 } from "../injectable.ts";
import type { Flag } from "./feature.ts";

/** Injectables with this tag are substitutes, which only containers of tests take in. */
export const overrideForUnitTestingTag = "override-for-unit-testing";

type Sign = "positive" | "negative";

type GetFlag = (di: Di2) => Flag;

/** Whether a flagged injectable is to be registered now. */
export const registerShouldHappenInjectable = getInjectable2({
  id: "register-should-happen",
  instantiate: (di) => (_injectable: Injectable, sign: Sign, getFlag: GetFlag) => {
    const flag = getFlag(di);

    return computed(() => flag.get() === (sign === "positive"));
  },
});

/** In a container of tests everything that a flag adds is there, whatever the flag says. */
export const registerShouldHappenOverrideInjectable = getInjectable2({
  id: "register-should-happen-override",
  tags: [overrideForUnitTestingTag],
  injectionToken: instantiationDecoratorToken.for(registerShouldHappenInjectable),
  instantiate: () => () => () => () => (_injectable, sign) => computed(() => sign === "positive"),
});

/** The bunch keeps an injectable registered only while the flag holds. Register it first, then the injectable. */
export const asFeatureFlagged = (injectable: Injectable, getFlag: GetFlag) =>
  getFlaggedBunch(injectable, getFlag, "positive");

/** The bunch keeps an injectable registered only while the flag does not hold. */
export const asAntiFeatureFlagged = (injectable: Injectable, getFlag: GetFlag) =>
  getFlaggedBunch(injectable, getFlag, "negative");

type FlaggedState = {
  /** Set while it is the flag that takes the injectable away. */
  isFlagDeregistering: boolean;
  /** Ends the following of the flag. There while the injectable is meant to be registered. */
  stopFollowing: (() => void) | undefined;
};

const getFlaggedBunch = (flagged: Injectable, getFlag: GetFlag, sign: Sign) => {
  const prefix = sign === "positive" ? "feature-flagged" : "anti-feature-flagged";

  const stateInjectable = getInjectable2({
    id: `${prefix}/${flagged.id}/state`,
    instantiate: () => (): FlaggedState => ({
      isFlagDeregistering: false,
      stopFollowing: undefined,
    }),
  });

  const registrationDecorator = getInjectable2({
    id: `${prefix}/${flagged.id}/registration-decorator`,
    injectionToken: registrationDecoratorToken.for(flagged),
    instantiate: (di) => {
      const getState = di.inject(stateInjectable);
      const getShouldBeRegistered = di.inject(registerShouldHappenInjectable);

      return () => (register) => (injectable) => {
        const state = getState();
        const shouldBeRegistered = getShouldBeRegistered(flagged, sign, getFlag);

        if (state.stopFollowing) {
          throw new Error(`Tried to register feature-flagged injectable "${injectable.id}" twice.`);
        }

        const follow = (isWanted: boolean) => {
          if (isWanted === di.hasRegistrations(injectable)) {
            return;
          }

          if (isWanted) {
            register(injectable);

            return;
          }

          state.isFlagDeregistering = true;

          try {
            di.deregister(injectable);
          } finally {
            state.isFlagDeregistering = false;
          }
        };

        follow(shouldBeRegistered.get());
        // Within an action the reaction begins when that ends, and the flag may have changed by then.
        state.stopFollowing = reaction(() => shouldBeRegistered.get(), follow, {
          fireImmediately: true,
        });
      };
    },
  });

  const deregistrationDecorator = getInjectable2({
    id: `${prefix}/${flagged.id}/deregistration-decorator`,
    injectionToken: deregistrationDecoratorToken.for(flagged),
    instantiate: (di) => {
      const getState = di.inject(stateInjectable);

      return () => {
        const state = getState();

        return (deregister) => (injectable) => {
          if (state.isFlagDeregistering || !state.stopFollowing) {
            deregister(injectable);

            return;
          }

          state.stopFollowing();
          state.stopFollowing = undefined;

          if (di.hasRegistrations(injectable)) {
            deregister(injectable);
          }
        };
      };
    },
  });

  // While the flag keeps the injectable out, nobody deregisters it when its scope leaves.
  const leaving = getInjectable2({
    id: `${prefix}/${flagged.id}/leaving`,
    injectionToken: instancePurgeCallbackToken.for(stateInjectable),
    instantiate:
      () =>
      () =>
      ({ instance }) =>
        instance.stopFollowing?.(),
  });

  return getInjectableBunch({
    stateInjectable,
    registrationDecorator,
    deregistrationDecorator,
    leaving,
  });
};

const blockNonProductionOverridesInjectable = getBlock(
  overrideForUnitTestingTag,
  "block-non-production-overrides",
);

/** From then on nothing that is tagged as a substitute enters the container. */
export const preventRegistrationOfNonProductionOverrides = (
  di: Pick<Changing, "register" | "deregister"> & Pick<Di2, "hasRegistrations">,
): void => {
  if (di.hasRegistrations(registerShouldHappenOverrideInjectable)) {
    di.deregister(registerShouldHappenOverrideInjectable);
  }

  di.register(blockNonProductionOverridesInjectable);
};
