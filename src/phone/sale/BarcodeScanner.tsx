/*
 * Shows the camera's picture in a box of the given height and hands the codes it reads to the
 * caller.
 */
import { CameraPicture } from '../screen_kit/CameraPicture'

export const BarcodeScanner = ({ onCode, height = 200 }: { onCode: (code: string) => void; height?: number }) => (
  <div className="pw-scanner" style={{ height }}>
    <CameraPicture
      onCode={onCode}
      pauseMs={300}
      refusedText="Немає доступу до камери — дозвольте в Параметрах iPhone → Kordyx"
    />
  </div>
)
