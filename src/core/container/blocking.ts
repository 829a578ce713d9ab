import { registrationDecoratorToken } from "./extension-tokens.ts";
import { getInjectable2 } from "./injectable.ts";

/** Carried by what only developers of the application or of extensions use. */
export const developmentOnlyTag = "development-only";

/** Keeps whatever carries the tag out of the container that it is registered in. */
export const getBlock = (tag: string, id = `block-${tag}`) =>
  getInjectable2({
    id,
    injectionToken: registrationDecoratorToken.for(tag),
    instantiate: () => () => () => () => {},
  });
