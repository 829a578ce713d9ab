import type { Props } from "./plugin.ts";

/** Props to be laid over others: each handler also calls the one whose place it takes, before itself. */
export const chainHandlers = (props: Props, added: object): Props => {
  const chained: Record<string, unknown> = {};

  for (const [name, value] of Object.entries(added)) {
    const earlier = props[name];

    chained[name] =
      typeof earlier === "function" && typeof value === "function"
        ? (...args: unknown[]) => {
            earlier(...args);
            value(...args);
          }
        : value;
  }

  return chained;
};
