// What react-native-webrtc leaves to the app. withWebRTC puts this file beside MainApplication, which
// calls `setUpWebRTC` once, before React Native starts.

import android.app.Application
import android.content.Context
import android.hardware.display.DisplayManager
import android.media.AudioAttributes
import android.os.Build
import android.os.PowerManager
import com.facebook.react.ReactHost
import com.oney.WebRTCModule.WebRTCModuleOptions
import org.webrtc.audio.AudioDeviceModule
import org.webrtc.audio.JavaAudioDeviceModule

/** The name that WebRTC gives the display into which Android draws a shared screen. */
private const val SHARED_SCREEN = "WebRTC_ScreenCapture"

fun setUpWebRTC(application: Application, reactHost: ReactHost) {
  val options = WebRTCModuleOptions.getInstance()
  // Android lets only a foreground service film the screen. Without it the track comes all the same,
  // has no frames, and nobody is told.
  options.enableMediaProjectionService = true

  options.audioDeviceModule = loudVoice(application)
  // One serves a single start of the JavaScript engine: on the next one's threads it would end the app.
  reactHost.addBeforeDestroyListener { options.audioDeviceModule = loudVoice(application) }

  stayOnWhileShared(application)
}

/** Voices come out of the loudspeaker: WebRTC would play them as a phone call, at the user's ear. */
private fun loudVoice(context: Context): AudioDeviceModule {
  val attributes = AudioAttributes.Builder()
    .setUsage(AudioAttributes.USAGE_MEDIA)
    .setContentType(AudioAttributes.CONTENT_TYPE_SPEECH)
  if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.Q) {
    // A shared phone also sends what it plays, and whoever speaks would hear themselves.
    attributes.setAllowedCapturePolicy(AudioAttributes.ALLOW_CAPTURE_BY_SYSTEM)
  }
  return JavaAudioDeviceModule.builder(context)
    .setAudioAttributes(attributes.build())
    .setEnableVolumeLogger(false)
    .createAudioDeviceModule()
}

/** A phone that goes dark locks itself, and Android then ends the sharing. Its user mostly works in
 * another app meanwhile, where the app's own window keeps nothing on. */
private fun stayOnWhileShared(context: Context) {
  val displays = context.getSystemService(Context.DISPLAY_SERVICE) as DisplayManager
  val power = context.getSystemService(Context.POWER_SERVICE) as PowerManager
  @Suppress("DEPRECATION") // What replaces it is for windows only.
  val kind = PowerManager.SCREEN_BRIGHT_WAKE_LOCK or PowerManager.ON_AFTER_RELEASE
  val wakeLock = power.newWakeLock(kind, "tresolva:shared-screen")
  wakeLock.setReferenceCounted(false)

  fun look() {
    val isShared = displays.displays.any { it.name == SHARED_SCREEN }
    if (isShared) wakeLock.acquire() else if (wakeLock.isHeld) wakeLock.release()
  }
  val listener = object : DisplayManager.DisplayListener {
    override fun onDisplayAdded(displayId: Int) = look()
    override fun onDisplayRemoved(displayId: Int) = look()
    override fun onDisplayChanged(displayId: Int) = Unit
  }
  displays.registerDisplayListener(listener, null)
}
