package cn.ostrelle.app;

import android.Manifest;
import com.getcapacitor.Plugin;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.annotation.Permission;

/** Lets the app ask for the places where photos were taken, which Android otherwise takes out of them. */
@CapacitorPlugin(
    name = "PhotoPositions",
    permissions = @Permission(alias = "positions", strings = { Manifest.permission.ACCESS_MEDIA_LOCATION })
)
public class PhotoPositions extends Plugin {}
