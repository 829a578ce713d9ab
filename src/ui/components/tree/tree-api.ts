import { action, computed, makeObservable, observable } from "mobx";
import type { Composite } from "#core/utilities/contributions/composite.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";

/** A node that shows, as all nodes above it are open. */
export type TreeNode<Value = unknown> = {
  readonly id: string;
  readonly parentId: string | undefined;
  /** Shared by all who read it. */
  readonly value: Value;
  /** 0 for the nodes at the top. */
  readonly level: number;
  readonly rowIndex: number;
};

type Listener<Value> = (node: TreeNode<Value>) => unknown;

export type TreeOptions<Value> = {
  /** Its root does not show, only what is below. */
  readonly tree: Reactive<Composite<Value> | undefined>;
  /** An observable set of the ids of open nodes. */
  readonly openNodes: Set<string>;
  /** Whether a node has nothing to open. */
  readonly isLeaf: (node: TreeNode<Value>) => boolean;
  readonly onFocus?: Listener<Value>;
  readonly onSelect?: Listener<Value>;
  readonly onToggle?: Listener<Value>;
  readonly onOpen?: Listener<Value>;
  readonly onClose?: Listener<Value>;
};

/** Where a row is to stand in the box. "auto" moves it no further than it takes to be seen. */
export type Alignment = "auto" | "start" | "center" | "end";

/** How long a node may take to appear once all above it are open, in milliseconds. */
const patience = 1_000;

/** Which nodes of a tree show, and which one the user is at. `Tree` draws it. */
export class TreeApi<Value = unknown> {
  selectedId: string | undefined = undefined;
  focusedId: string | undefined = undefined;
  treeFocused = false;
  /** There only while the tree is drawn. */
  scrollToIndex: ((index: number, align: Alignment) => void) | undefined = undefined;

  readonly #options: TreeOptions<Value>;
  #latestNodes: ReadonlyMap<string, TreeNode<Value>> = new Map();

  constructor(options: TreeOptions<Value>) {
    this.#options = options;
    makeObservable<this, "nodesById">(this, {
      selectedId: observable,
      focusedId: observable,
      treeFocused: observable,
      nodesById: computed,
      visibleNodes: computed,
      hasFocus: computed,
      hasSelection: computed,
      open: action,
      close: action,
      openParents: action,
      focus: action,
      unfocus: action,
      select: action,
      deselect: action,
      onFocus: action,
    });
  }

  private get nodesById(): ReadonlyMap<string, TreeNode<Value>> {
    const nodes = new Map<string, TreeNode<Value>>();

    const addBelow = ({ children }: Composite<Value>, level: number) => {
      for (const child of children) {
        const { value } = child;
        const id = String(child.id);
        const rowIndex = nodes.size;
        const latest = this.#latestNodes.get(id);
        const parentId = child.parentId === undefined ? undefined : String(child.parentId);
        const isSame =
          latest?.value === value &&
          latest.rowIndex === rowIndex &&
          latest.level === level &&
          latest.parentId === parentId;

        // Rows are drawn anew only when their nodes are others.
        nodes.set(id, isSame ? latest : { id, parentId, value, level, rowIndex });

        if (this.#options.openNodes.has(id)) {
          addBelow(child, level + 1);
        }
      }
    };

    const root = this.#options.tree.get();

    if (root) {
      addBelow(root, 0);
    }

    this.#latestNodes = nodes;

    return nodes;
  }

  get visibleNodes(): readonly TreeNode<Value>[] {
    return [...this.nodesById.values()];
  }

  get hasFocus(): boolean {
    return this.treeFocused;
  }

  get hasSelection(): boolean {
    return this.selectedId !== undefined;
  }

  getById(id: string | undefined): TreeNode<Value> | undefined {
    return id === undefined ? undefined : this.nodesById.get(id);
  }

  at(index: number): TreeNode<Value> | undefined {
    return this.visibleNodes[index];
  }

  indexOf(id: string | undefined): number {
    return this.getById(id)?.rowIndex ?? -1;
  }

  getFirstNode(): TreeNode<Value> | undefined {
    return this.visibleNodes[0];
  }

  getLastNode(): TreeNode<Value> | undefined {
    return this.visibleNodes.at(-1);
  }

  getFocusedNode(): TreeNode<Value> | undefined {
    return this.getById(this.focusedId);
  }

  getNextNode(): TreeNode<Value> | undefined {
    const focused = this.getFocusedNode();

    return focused && this.visibleNodes[focused.rowIndex + 1];
  }

  getPrevNode(): TreeNode<Value> | undefined {
    const focused = this.getFocusedNode();

    return focused && this.visibleNodes[focused.rowIndex - 1];
  }

  isRoot({ parentId }: TreeNode<Value>): boolean {
    return parentId === undefined;
  }

  isInternal(node: TreeNode<Value>): boolean {
    return !this.#options.isLeaf(node);
  }

  isOpen(id: string | undefined): boolean {
    const node = this.getById(id);

    return node !== undefined && (this.isRoot(node) || this.#options.openNodes.has(node.id));
  }

  isSelected(id: string): boolean {
    return this.selectedId === id;
  }

  isFocused(id: string): boolean {
    return this.treeFocused && this.focusedId === id;
  }

  open(id: string | undefined): void {
    const node = this.getById(id);

    if (node && !this.isOpen(node.id)) {
      this.#options.openNodes.add(node.id);
      this.#options.onToggle?.(node);
      this.#options.onOpen?.(node);
    }
  }

  close(id: string): void {
    const node = this.getById(id);

    if (this.#options.openNodes.delete(id) && node) {
      this.#options.onToggle?.(node);
      this.#options.onClose?.(node);
    }
  }

  toggle(id: string | undefined): void {
    if (id !== undefined) {
      this[this.isOpen(id) ? "close" : "open"](id);
    }
  }

  openParents(id: string): void {
    const root = this.#options.tree.get();

    for (const ancestor of (root && findAncestors(root, id)) ?? []) {
      this.open(ancestor);
    }
  }

  focus(id: string | undefined): void {
    const node = this.getById(id);

    if (node) {
      this.focusedId = node.id;
      this.treeFocused = true;
      void this.scrollTo(node.id);
      this.#options.onFocus?.(node);
    }
  }

  unfocus(): void {
    this.treeFocused = false;
    this.focusedId = undefined;
  }

  select(id: string | undefined, { align }: { readonly align?: Alignment } = {}): void {
    const node = this.getById(id);

    if (node) {
      this.selectedId = node.id;
      void this.scrollTo(node.id, align);
      this.#options.onSelect?.(node);
    }
  }

  deselect(): void {
    this.selectedId = undefined;
  }

  /** Opens what is above the node, and moves its row into the box. */
  async scrollTo(id: string | undefined, align: Alignment = "auto"): Promise<void> {
    if (id === undefined) {
      return;
    }

    if (!this.getById(id)) {
      this.openParents(id);
      await waitUntilDefined(() => this.getById(id), { signal: AbortSignal.timeout(patience) });
    }

    const node = this.getById(id);

    if (node) {
      this.scrollToIndex?.(node.rowIndex, align);
    }
  }

  /** The focus has come into the tree's box. */
  onFocus(): void {
    this.treeFocused = true;
  }

  /** The focus has left the tree's box. */
  onBlur(): void {
    this.unfocus();
  }
}

/** The outermost first, without the root. */
const findAncestors = (
  { children }: Composite<unknown>,
  id: string,
): readonly string[] | undefined => {
  for (const child of children) {
    if (child.id === id) {
      return [];
    }

    const below = findAncestors(child, id);

    if (below) {
      return [String(child.id), ...below];
    }
  }

  return undefined;
};
