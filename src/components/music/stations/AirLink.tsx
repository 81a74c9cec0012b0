import { Navigate, useParams } from "react-router";
import { hasAccessToken } from "@/server/api";

/** The page /air/:id: the music page opens the station. */
export function AirLink() {
  const { id = "" } = useParams();
  // without signing in the server would refuse, and the station look ended
  if (!hasAccessToken()) {
    return <Navigate to={`/auth?next=${encodeURIComponent(`/air/${encodeURIComponent(id)}`)}`} replace />;
  }
  return <Navigate to="/music" state={{ stationId: id }} replace />;
}
