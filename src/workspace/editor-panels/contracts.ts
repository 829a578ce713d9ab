import type { ReactNode, RefObject } from "react";
import { getInjectionTokenComponent2 } from "#core/container/components/injection-token-component.tsx";
import type { EditorHandle } from "#ui/components/code-editor/contracts.ts";
import type { DockTabProps } from "#workspace/dock/contracts.ts";

/** Where Ctrl+S saves. Its data is what saves. Editors with `onSave` are in one, their toolbars need one as well. */
export const savingScope = "editor-with-saving";

// What tabs of a dock are made of in which the user edits a text

type TestAttributes = { readonly [name: `data-${string}-test`]: unknown };

export type EditorPanelProps = TestAttributes & {
  /** Also names the text among all that are open. */
  readonly tabId: string;
  readonly dockId: string;
  readonly value: string;
  readonly onChange: (text: string) => void;
  readonly onError: (error: string) => void;
  /** Called for the keys that save in every editor. */
  readonly onSave?: (() => unknown) | undefined;
  readonly className?: string | undefined;
  readonly ref?: RefObject<EditorHandle | null>;
};

/** Fills its place with an editor, which has the focus after the dock was resized. */
export const EditorPanel = getInjectionTokenComponent2<EditorPanelProps>({ id: "editor-panel" })();

export type DiffEditorPanelProps = Omit<EditorPanelProps, "dockId" | "value"> & {
  readonly original: string;
  /** The text that can be edited. */
  readonly modified: string;
};

/** The same, beside the text that it once was. */
export const DiffEditorPanel = getInjectionTokenComponent2<DiffEditorPanelProps>({
  id: "diff-editor-panel",
})();

/** Opens and closes the search of an editor. */
export const EditorSearchButton = getInjectionTokenComponent2<{
  readonly monacoEditorRef: RefObject<EditorHandle | null>;
}>({ id: "editor-search-button" })();

/** Tells in a toolbar what is being done with the text, or else what is wrong with it. */
export const EditorStatus = getInjectionTokenComponent2<{
  readonly waiting: boolean;
  readonly submittingMessage: string;
  readonly submittingTestId?: string;
  readonly error: string | null | undefined;
  readonly className?: string;
}>({ id: "editor-status" })();

export type EditorTabProps = Pick<EditorPanelProps, "onChange" | "onError"> & {
  readonly tab: DockTabProps;
  /** Nothing while there is no text to edit yet. */
  readonly value: string | undefined;
  readonly error: string | null | undefined;
  readonly save: () => Promise<unknown>;
  /** While there is no error, unless given. */
  readonly canSave?: boolean;
  readonly savingMessage: string;
  /** Lets the user see what the text was before. */
  readonly comparison?: { readonly label: string; readonly original: string };
  /** After the button that saves. */
  readonly saveActions?: ReactNode;
  /** At the end of the toolbar. */
  readonly choices?: ReactNode;
  /** Between the toolbar and the text. */
  readonly children?: ReactNode;
};

/** All that a tab shows whose text the user edits and saves. */
export const EditorTab = getInjectionTokenComponent2<EditorTabProps>({ id: "editor-tab" })();
