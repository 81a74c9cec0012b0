import { useEffect, useRef } from "react";
import { useLocation } from "react-router";
import { minimizeMiniApp, useMiniAppState } from "@/components/mini-apps/opening";
import { OpenApp } from "./OpenApp";

/** The open app, anew with each launch. */
export default function HostLayer() {
  const launch = useMiniAppState();
  const { key } = useLocation();
  const shownKey = useRef(key);
  useEffect(() => {
    // a screen that opens under an app would stay unseen
    if (shownKey.current !== key) minimizeMiniApp();
    shownKey.current = key;
  }, [key]);
  return launch && <OpenApp key={launch.key} launch={launch} />;
}
