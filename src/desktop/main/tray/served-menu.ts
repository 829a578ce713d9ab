import type { InterfaceDefinition } from "dbus-native";
import type { TrayMenu, TrayMenuEntry } from "../../contracts.ts";
import { createEvents, type Events } from "../../events.ts";

/** A menu that others show: they read it over the bus, and tell what the user picks. */
export type ServedMenu = {
  readonly definition: InterfaceDefinition;
  readonly set: (menu: TrayMenu) => void;
  readonly on: Events<{ readonly changed: number }>["on"];
};

/** An entry as the bus knows it: by a number. */
type Item = {
  readonly properties: Readonly<Record<string, string | boolean>>;
  readonly children: readonly number[];
  readonly click?: (() => void) | undefined;
};

type Layout = readonly [
  number: number,
  properties: Item["properties"],
  children: readonly (readonly [signature: string, layout: Layout])[],
];

const layoutSignature = "(ia{sv}av)";
const numberOfRoot = 0;

const describe = (entry: TrayMenuEntry): Item["properties"] =>
  entry.type === "separator"
    ? { type: "separator" }
    : {
        // A single underscore would mark the letter after it as the one to press.
        label: entry.label.replaceAll("_", "__"),
        enabled: entry.enabled,
        ...(entry.type === "submenu" && { "children-display": "submenu" }),
      };

export const createServedMenu = (): ServedMenu => {
  const { on, emit } = createEvents<{ readonly changed: number }>();
  // Entries keep their numbers, so that a click on a menu that is being replaced still finds its own.
  const numbers = new Map<string, number>();
  let items: ReadonlyMap<number, Item> = new Map();
  let revision = 0;

  const set = (menu: TrayMenu) => {
    const next = new Map<number, Item>();

    const add = (entries: TrayMenu): readonly number[] =>
      entries.map((entry) => {
        const number = numbers.getOrInsertComputed(entry.id, () => numbers.size + 1);
        next.set(number, {
          properties: describe(entry),
          children: entry.type === "submenu" ? add(entry.submenu) : [],
          click: entry.type === "normal" ? entry.click : undefined,
        });

        return number;
      });

    next.set(numberOfRoot, {
      properties: { "children-display": "submenu" },
      children: add(menu),
    });
    items = next;
    revision += 1;
    emit("changed", revision);
  };

  const getItem = (number: number) => {
    const item = items.get(number);

    if (!item) {
      throw new Error(`The menu has no item ${number}`);
    }

    return item;
  };

  const getLayout = (number: number, depth: number): Layout => {
    const { properties, children } = getItem(number);

    return [
      number,
      properties,
      depth === 0 ? [] : children.map((child) => [layoutSignature, getLayout(child, depth - 1)]),
    ];
  };

  const act = (number: number, event: string) => {
    const click = event === "clicked" && items.get(number)?.click;

    if (click) {
      // Its failure is no answer to the panel, but told as any uncaught error.
      queueMicrotask(click);
    }
  };

  set([]);

  return {
    set,
    on,
    definition: {
      name: "com.canonical.dbusmenu",
      properties: {
        Version: { type: "u", access: "read", value: 3 },
        Status: { type: "s", access: "read", value: "normal" },
        TextDirection: { type: "s", access: "read", value: "ltr" },
      },
      methods: {
        GetLayout: {
          in: { parent: "i", depth: "i", propertyNames: "as" },
          out: { revision: "u", layout: layoutSignature },
          handler: ({ parent, depth }) => ({ revision, layout: getLayout(parent, depth) }),
        },
        GetGroupProperties: {
          in: { numbers: "ai", propertyNames: "as" },
          out: { properties: "a(ia{sv})" },
          handler: ({ numbers: wanted }: { readonly numbers: readonly number[] }) =>
            (wanted.length > 0 ? wanted : [...items.keys()])
              .filter((number) => items.has(number))
              .map((number) => [number, getItem(number).properties]),
        },
        Event: {
          in: { number: "i", event: "s", data: "v", time: "u" },
          handler: ({ number, event }) => act(number, event),
        },
        EventGroup: {
          in: { events: "a(isvu)" },
          out: { unknown: "ai" },
          handler: ({ events }: { readonly events: readonly [number, string][] }) => {
            for (const [number, event] of events) {
              act(number, event);
            }

            return events.map(([number]) => number).filter((number) => !items.has(number));
          },
        },
        // The menu is always up to date.
        AboutToShow: { in: { number: "i" }, out: { needsUpdate: "b" }, handler: () => false },
        AboutToShowGroup: {
          in: { numbers: "ai" },
          out: { needingUpdate: "ai", unknown: "ai" },
          handler: () => ({ needingUpdate: [], unknown: [] }),
        },
      },
      signals: { LayoutUpdated: { args: { revision: "u", parent: "i" } } },
    },
  };
};
