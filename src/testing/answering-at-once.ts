import type { Container } from "#core/container/di.ts";
import { instantiationDecoratorToken } from "#core/container/extension-tokens.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import {
  askMainInjectionToken,
  implementationInjectionToken,
} from "#core/shared-functions/contracts.ts";

/**
 * Lets a window call what main answers synchronously or in a stream, which takes more than the channels
 * that the two have in a test.
 */
export const getAnsweringAtOnce = (main: Container) =>
  getInjectable2({
    id: "answering-at-once",
    injectionToken: instantiationDecoratorToken.for(askMainInjectionToken),
    instantiate: () => () => (instantiate) => (di) => {
      const askMain = instantiate(di);

      return (id, way) =>
        way === "asynchronous"
          ? askMain(id, way)
          : main.inject(implementationInjectionToken.for(id));
    },
  });
