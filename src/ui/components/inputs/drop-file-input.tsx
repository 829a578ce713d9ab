/*
 * Makes its one child a place to drop files, by cloning it with a class and drag handlers instead
 * of wrapping it in another element. The handlers share a count of entered elements, which decides
 * on the `droppable` class. A drop resets the count, then hands over the files.
 */
import {
  Children,
  cloneElement,
  type DragEvent,
  type HTMLAttributes,
  isValidElement,
  type ReactNode,
  useRef,
  useState,
} from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";

export type DropFileInputProps = {
  /** Exactly one element. */
  readonly children: ReactNode;
  readonly onDropFiles: (
    files: readonly File[],
    meta: { readonly evt: DragEvent<HTMLElement> },
  ) => void;
  readonly onDragOver?: ((event: DragEvent<HTMLElement>) => void) | undefined;
  readonly onDrop?: ((event: DragEvent<HTMLElement>) => void) | undefined;
  readonly disabled?: boolean | undefined;
  readonly className?: string | undefined;
};

/** Lets the user drop files from his desktop on an element. */
export const DropFileInput = ({
  children,
  onDropFiles,
  onDragOver,
  onDrop,
  disabled,
  className,
}: DropFileInputProps) => {
  const logError = useInject(logErrorInjectionToken);
  // A drag enters and leaves each element inside.
  const depth = useRef(0);
  const [isActive, setIsActive] = useState(false);

  // The ref gives the next event the newest count even before a render, and the state causes the
  // render. Moving from the child onto an element inside counts 1, 2, 1, so the class stays.
  const setDepth = (next: number) => {
    depth.current = next;
    setIsActive(next > 0);
  };

  // Comes after the hooks, which React needs in the same order in each render.
  if (disabled) {
    return children;
  }

  if (Children.count(children) !== 1) {
    logError("Error: <DropFileInput/> must contain only single child element");

    return children;
  }

  // A bare text counts as one child too, but cannot take props.
  if (!isValidElement<HTMLAttributes<HTMLElement>>(children)) {
    return null;
  }

  return cloneElement(children, {
    className: cssNames("DropFileInput", children.props.className, className, {
      droppable: isActive,
    }),
    onDragEnter: () => setDepth(depth.current + 1),
    onDragLeave: () => setDepth(Math.max(0, depth.current - 1)),
    onDragOver: (event) => {
      onDragOver?.(event);
      // Browsers allow a drop only where this event is prevented.
      event.preventDefault();
      event.dataTransfer.dropEffect = "move";
    },
    onDrop: (event) => {
      onDrop?.(event);
      // The page would go to the file.
      event.preventDefault();
      // A drop brings no `dragleave` that would count down.
      setDepth(0);
      const files = [...event.dataTransfer.files];

      if (files.length > 0) {
        onDropFiles(files, { evt: event });
      }
    },
  });
};
