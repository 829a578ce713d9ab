import { registrationDecoratorToken } from "./extension-tokens.ts";
import { getInjectable2 } from "./injectable.ts";

/** Keeps whatever carries the tag out of the container that it is registered in. */
export const getBlock = (tag: string, id = `block-${tag}`) =>
  getInjectable2({
    id,
    injectionToken: registrationDecoratorToken.for(tag),
    instantiate: () => () => () => () => {},
  });
