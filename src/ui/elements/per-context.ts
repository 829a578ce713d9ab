import { getOrInsertWith } from "#core/utilities/collections/maps.ts";

/** Makes the state of a context when it is first asked for, and lets it go with the context. */
export const getStatePerContext = <Context extends object, State>(
  createState: (context: Context) => State,
): ((context: Context) => State) => {
  const states = new WeakMap<Context, State>();

  return (context) => getOrInsertWith(states, context, () => createState(context));
};
