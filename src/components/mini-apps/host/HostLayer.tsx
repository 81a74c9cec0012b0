import { useEffect, useRef } from "react";
import { useLocation } from "react-router";
import { minimizeMiniApp, useMiniAppState } from "@/components/mini-apps/opening";
import { onPageWanted } from "@/platform/viewport";
import { OpenApp } from "./OpenApp";

/** The open app, anew with each launch. */
export default function HostLayer() {
  const launch = useMiniAppState();
  const { key } = useLocation();
  const shownKey = useRef(key);
  useEffect(() => {
    // folds the app: the new screen would open unseen below it
    if (shownKey.current !== key) minimizeMiniApp();
    shownKey.current = key;
  }, [key]);
  useEffect(() => onPageWanted((wanted) => wanted === "screen" && minimizeMiniApp()), []);
  return launch && <OpenApp key={launch.key} launch={launch} />;
}
