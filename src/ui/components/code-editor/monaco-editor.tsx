import type { editor } from "monaco-editor/editor/editor.api.js";
import { type CSSProperties, type Ref, useImperativeHandle, useLayoutEffect, useRef } from "react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import type { EditorHandle } from "./contracts.ts";
import { createMonacoEditorInjectable } from "./create-editors.ts";
import {
  type EditorOptions,
  fixedOptions,
  getEditorHeightFromLinesCount,
  useEditorOptions,
  useOptionUpdates,
  useTabSize,
  useValidation,
} from "./editor-options.ts";
import { getHandle } from "./handle.ts";
import { type Monaco, useMonaco } from "./load-monaco.ts";
import { getTextModel, restoreViewState, saveViewState } from "./text-models.ts";

export type MonacoEditorProps = {
  /** Names the text among all that can be open in the window. Of editors with one id, each shows the same. */
  readonly id: string;
  /** The text at first. What is already there under the id stays: see `disposeOfTextModel`. */
  readonly value?: string | undefined;
  readonly language?: string | undefined;
  readonly readOnly?: boolean | undefined;
  readonly autoFocus?: boolean | undefined;
  readonly theme?: string | undefined;
  readonly options?: EditorOptions | undefined;
  readonly onChange?: ((text: string, event: editor.IModelContentChangedEvent) => void) | undefined;
  /** Told what is wrong with the text once the user pauses, and nothing when it is right again. */
  readonly onError?: ((error: string) => void) | undefined;
  readonly onDidLayoutChange?: ((layout: editor.EditorLayoutInfo) => void) | undefined;
  readonly onDidContentSizeChange?: ((size: editor.IContentSizeChangedEvent) => void) | undefined;
  readonly className?: string | undefined;
  /** Without a height, it follows from the number of lines. */
  readonly style?: CSSProperties | undefined;
  readonly setInitialHeight?: boolean | undefined;
  readonly ref?: Ref<EditorHandle> | undefined;
};

const LoadedEditor = ({
  monaco,
  id,
  value,
  language = "yaml",
  autoFocus = false,
  className,
  style,
  ref,
  ...props
}: MonacoEditorProps & { readonly monaco: Monaco }) => {
  const createEditor = useInject(createMonacoEditorInjectable);
  const element = useRef<HTMLDivElement>(null);
  const shown = useRef<editor.IStandaloneCodeEditor>(null);
  const getModel = () => getTextModel(monaco, id, value, language);
  const model = getModel();
  const getOptions = useEditorOptions(props);
  const validate = useValidation(language, props.onError);
  const latest = useRef(props);
  latest.current = props;

  useImperativeHandle(ref, () => getHandle(() => shown.current), []);

  useLayoutEffect(() => {
    const created = createEditor(element.current as HTMLElement, {
      // When a tab is shown again, the text that it had may have been disposed of.
      model: getModel(),
      ...fixedOptions,
      detectIndentation: false,
      ...getOptions(),
    });
    shown.current = created;
    restoreViewState(created);

    if (autoFocus) {
      created.focus();
    }

    created.onDidChangeModelContent((event) => {
      const text = created.getValue();
      latest.current.onChange?.(text, event);
      void validate(text);
    });
    created.onDidLayoutChange((layout) => latest.current.onDidLayoutChange?.(layout));
    created.onDidContentSizeChange((size) => latest.current.onDidContentSizeChange?.(size));

    return () => {
      saveViewState(created);
      shown.current = null;
      created.dispose();
    };
  }, []);

  useLayoutEffect(() => {
    const current = getModel();

    if (shown.current && shown.current.getModel() !== current) {
      saveViewState(shown.current);
      shown.current.setModel(current);
      restoreViewState(shown.current);
    }
  }, [model]);

  useOptionUpdates(getOptions, (options) => shown.current?.updateOptions(options), props);
  useTabSize(getModel);

  return (
    <div
      ref={element}
      className={cssNames("MonacoEditor", className)}
      style={{ height: getEditorHeightFromLinesCount(model.getLineCount()), ...style }}
    />
  );
};

/**
 * Shows a text to read or to change:
 *
 *     <MonacoEditor id={`config-map-${uid}-${key}`} value={text} onChange={setText} />
 */
export const MonacoEditor = getInjectableComponent<MonacoEditorProps>({
  id: "monaco-editor-component",
  Component: (props) => {
    const monaco = useMonaco();

    if (monaco) {
      return <LoadedEditor {...props} monaco={monaco} />;
    }

    const lines = (props.value ?? "").split("\n").length;

    return (
      <div
        className={cssNames("MonacoEditor", props.className)}
        style={{ height: getEditorHeightFromLinesCount(lines), ...props.style }}
      />
    );
  },
});
