import { useCallback, useRef } from "react";
import { isFunction } from "#core/utilities/values/guards.ts";

/** How the user has arranged a table. It belongs to whoever draws the table, and can be kept as JSON. */
export type TableState = {
  /** The column that the rows are sorted by, if any. */
  readonly sorting: readonly { readonly id: string; readonly desc: boolean }[];
  /** Ids in the order in which the user wants the columns. */
  readonly columnOrder: readonly string[];
  /** In pixels. */
  readonly columnSizing: { readonly [columnId: string]: number };
  readonly extraInfo: {
    /** No column takes the free width by itself until the table is fitted to its place again. */
    readonly userResizedColumnsManually: boolean;
    /** The columns whose widths the user has chosen. They keep these wherever the table is fitted. */
    readonly resizedColumnIds?: readonly string[] | undefined;
  };
};

export type TableStateChange = TableState | ((state: TableState) => TableState);

export type OnTableStateChange = (change: TableStateChange) => void;

export const getInitialTableState = (): TableState => ({
  sorting: [],
  columnOrder: [],
  columnSizing: {},
  extraInfo: { userResizedColumnsManually: false },
});

/**
 * The handler for a state that a component holds:
 *
 *     const [state, setState] = useState(getInitialTableState);
 *     <Table state={state} onStateChange={useOnStateChangeFor(state, setState)} … />
 */
export const useOnStateChangeFor = (
  state: TableState,
  setState: (state: TableState) => void,
): OnTableStateChange => {
  const latest = useRef({ state, setState });
  latest.current = { state, setState };

  return useCallback((change) => {
    const { current } = latest;
    const next = isFunction(change) ? change(current.state) : change;
    latest.current = { ...current, state: next };
    current.setState(next);
  }, []);
};
