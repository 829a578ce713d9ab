/** Something that waits in a flow. All sizes of a queue are in one unit, such as bytes. */
export type FlowItem<Data> = {
  readonly id: string;
  readonly data: Data;
  readonly size: number;
};

type Flow<Data> = {
  readonly entries: { readonly data: Data; readonly size: number }[];
  /** What it may still send. */
  deficit: number;
};

const describeType = (value: unknown) => (value === null ? "null" : typeof value);

export const assertFlowId = (id: unknown): void => {
  if (typeof id !== "string") {
    throw new TypeError(`Flow ID must be a string; got ${describeType(id)}`);
  }
};

export const assertElement = (element: unknown): void => {
  if (element === undefined) {
    throw new TypeError("Queue cannot contain 'undefined' elements");
  }
};

/**
 * Serves flows in turns (deficit round robin): each may send so much at a time, the quantum, and what it has not
 * used counts for its next turn. So no flow has to wait for all that another has queued.
 */
export class DRRQueue<Data> {
  readonly #quantum: number;
  readonly #flows = new Map<string, Flow<Data>>();
  /** In the order in which their turns come. */
  readonly #active: Flow<Data>[] = [];
  #served: Flow<Data> | undefined;
  #length = 0;

  constructor(quantum?: number) {
    this.#quantum = quantum || 1;
  }

  get length(): number {
    return this.#length;
  }

  push({ id, data, size }: FlowItem<Data>): number {
    assertFlowId(id);
    assertElement(data);

    if (!Number.isFinite(size)) {
      throw new TypeError("The size must be a finite number");
    }

    const flow = this.#flows.get(id) ?? { entries: [], deficit: 0 };
    this.#flows.set(id, flow);
    flow.entries.push({ data, size });

    if (flow.entries.length === 1 && flow !== this.#served) {
      this.#active.push(flow);
    }

    this.#length += 1;

    return this.#length;
  }

  shift(): Data | undefined {
    let data = this.#serve();

    while (data === undefined) {
      this.#served = this.#active.shift();

      if (!this.#served) {
        return undefined;
      }

      this.#served.deficit += this.#quantum;
      data = this.#serve();
    }

    return data;
  }

  #serve(): Data | undefined {
    const flow = this.#served;
    const entry = flow?.entries[0];

    if (flow && entry && entry.size <= flow.deficit) {
      flow.deficit -= entry.size;
      flow.entries.shift();
      this.#length -= 1;

      return entry.data;
    }

    if (flow && entry) {
      this.#active.push(flow);
    }

    this.#served = undefined;

    return undefined;
  }
}
