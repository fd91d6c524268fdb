package cn.ostrelle.app;

import android.Manifest;
import android.content.ContentResolver;
import android.content.ContentUris;
import android.content.ContentValues;
import android.database.Cursor;
import android.graphics.Bitmap;
import android.graphics.ImageDecoder;
import android.graphics.Matrix;
import android.net.Uri;
import android.os.Build;
import android.os.Environment;
import android.provider.MediaStore;
import android.provider.MediaStore.Files.FileColumns;
import android.util.Base64;
import android.util.Size;
import com.getcapacitor.JSArray;
import com.getcapacitor.JSObject;
import com.getcapacitor.PermissionState;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.annotation.Permission;
import com.getcapacitor.annotation.PermissionCallback;
import java.io.ByteArrayOutputStream;
import java.io.File;
import java.io.FileNotFoundException;
import java.io.IOException;
import java.io.OutputStream;
import java.util.LinkedHashMap;
import java.util.Map;
import java.util.concurrent.ExecutorService;
import java.util.concurrent.Executors;

/** The phone's photos, read and added to. A photo's id is its address in Android's list of them. */
@CapacitorPlugin(
    name = "PhotoAlbum",
    permissions = {
        // Until Android 12.
        @Permission(alias = "files", strings = { Manifest.permission.READ_EXTERNAL_STORAGE }),
        // From Android 13 on.
        @Permission(
            alias = "photos",
            strings = { Manifest.permission.READ_MEDIA_IMAGES, Manifest.permission.READ_MEDIA_VIDEO }
        ),
        // From Android 14 on: only those photos that the user has chosen.
        @Permission(alias = "chosen", strings = { Manifest.permission.READ_MEDIA_VISUAL_USER_SELECTED }),
        // From Android 10 on: without it, Android takes out of a photo where it was taken.
        @Permission(alias = "places", strings = { Manifest.permission.ACCESS_MEDIA_LOCATION }),
        // Until Android 9.
        @Permission(alias = "saving", strings = { Manifest.permission.WRITE_EXTERNAL_STORAGE })
    }
)
public class PhotoAlbum extends Plugin {

    private static final String ownFolder = "Ostrelle";
    private static final Uri files = MediaStore.Files.getContentUri("external");

    /** Beside the thread that all plugins share, so that a large photo holds up no other call. */
    private final ExecutorService worker = Executors.newFixedThreadPool(2);

    private ContentResolver phone() {
        return getContext().getContentResolver();
    }

    @Override
    protected void handleOnDestroy() {
        worker.shutdown();
    }

    private interface Work {
        JSObject run() throws Exception;
    }

    private void answer(PluginCall call, Work work) {
        worker.execute(() -> {
            try {
                call.resolve(work.run());
            } catch (Exception | OutOfMemoryError error) {
                call.reject(error.toString());
            }
        });
    }

    private boolean may(String alias) {
        return getPermissionState(alias) == PermissionState.GRANTED;
    }

    @PluginMethod
    @PermissionCallback
    public void access(PluginCall call) {
        boolean all = may(Build.VERSION.SDK_INT >= 33 ? "photos" : "files");
        boolean some = Build.VERSION.SDK_INT >= 34 && may("chosen");
        call.resolve(new JSObject().put("access", all ? "granted" : some ? "limited" : "denied"));
    }

    /** All at once, as Android then asks a single question. It refuses to ask for what it doesn't know. */
    @PluginMethod
    public void askAccess(PluginCall call) {
        String[] asked = { "files" };
        if (Build.VERSION.SDK_INT >= 34) asked = new String[] { "photos", "chosen", "places" };
        else if (Build.VERSION.SDK_INT == 33) asked = new String[] { "photos", "places" };
        else if (Build.VERSION.SDK_INT >= 29) asked = new String[] { "files", "places" };
        requestPermissionForAliases(asked, call, "access");
    }

    private static String kinds(PluginCall call) {
        int pictures = FileColumns.MEDIA_TYPE_IMAGE;
        int videos = call.getBoolean("withVideos", false) ? FileColumns.MEDIA_TYPE_VIDEO : pictures;
        return FileColumns.MEDIA_TYPE + " IN (" + pictures + "," + videos + ")";
    }

    private Cursor find(String[] columns, String which, String... values) throws IOException {
        String newestFirst = FileColumns.DATE_ADDED + " DESC, " + FileColumns._ID + " DESC";
        Cursor found = phone().query(files, columns, which, values, newestFirst);
        if (found == null) throw new IOException("Android's list of photos gives no answer");
        return found;
    }

    @PluginMethod
    public void albums(PluginCall call) {
        answer(call, () -> {
            Map<String, JSObject> albums = new LinkedHashMap<>();
            String[] columns = { "bucket_id", "bucket_display_name" };
            try (Cursor found = find(columns, kinds(call))) {
                while (found.moveToNext()) {
                    String id = found.getString(0);
                    if (id == null) continue;
                    JSObject album = albums.get(id);
                    if (album == null) album = new JSObject().put("id", id).put("name", found.getString(1)).put("count", 0);
                    albums.put(id, album.put("count", album.getInt("count") + 1));
                }
                JSArray list = new JSArray();
                for (JSObject album : albums.values()) list.put(album);
                return new JSObject().put("count", found.getCount()).put("albums", list);
            }
        });
    }

    /** Those from `offset` on, at most `limit`, of one album or of all. */
    @PluginMethod
    public void photos(PluginCall call) {
        answer(call, () -> {
            String album = call.getString("album");
            int offset = call.getInt("offset", 0);
            int limit = call.getInt("limit", 80);
            String[] columns = {
                FileColumns._ID,
                FileColumns.MEDIA_TYPE,
                FileColumns.DISPLAY_NAME,
                FileColumns.WIDTH,
                FileColumns.HEIGHT,
                "orientation",
                "duration",
                "datetaken",
                FileColumns.DATE_MODIFIED
            };
            JSArray list = new JSArray();
            try (
                Cursor found = album == null
                    ? find(columns, kinds(call))
                    : find(columns, kinds(call) + " AND bucket_id = ?", album)
            ) {
                for (boolean more = found.moveToPosition(offset); more && list.length() < limit; more = found.moveToNext())
                    list.put(describe(found));
            }
            return new JSObject().put("photos", list);
        });
    }

    private static JSObject describe(Cursor found) {
        boolean isVideo = found.getInt(1) == FileColumns.MEDIA_TYPE_VIDEO;
        Uri all = isVideo ? MediaStore.Video.Media.EXTERNAL_CONTENT_URI : MediaStore.Images.Media.EXTERNAL_CONTENT_URI;
        // Width and height are those of the camera, which lies on its side in a phone held upright.
        boolean isTurned = found.getInt(5) % 180 != 0;
        long taken = found.getLong(7);
        JSObject photo = new JSObject()
            .put("id", ContentUris.withAppendedId(all, found.getLong(0)).toString())
            .put("name", found.getString(2))
            .put("width", found.getInt(isTurned ? 4 : 3))
            .put("height", found.getInt(isTurned ? 3 : 4))
            .put("takenAt", taken > 0 ? taken / 1000.0 : found.getLong(8));
        return isVideo ? photo.put("seconds", found.getLong(6) / 1000.0) : photo;
    }

    /** The photo as a JPEG, upright and in its own proportions, its longer side about `side` pixels. */
    @PluginMethod
    public void picture(PluginCall call) {
        answer(call, () -> {
            Bitmap picture = draw(Uri.parse(call.getString("id")), call.getInt("side", 400));
            ByteArrayOutputStream bytes = new ByteArrayOutputStream();
            picture.compress(Bitmap.CompressFormat.JPEG, 88, bytes);
            picture.recycle();
            String text = Base64.encodeToString(bytes.toByteArray(), Base64.NO_WRAP);
            return new JSObject().put("address", "data:image/jpeg;base64," + text);
        });
    }

    private Bitmap draw(Uri photo, int side) throws IOException {
        if (Build.VERSION.SDK_INT < 28) return drawByAndroid8(photo);
        // Android keeps small ones ready, half as large as the screen is wide.
        if (Build.VERSION.SDK_INT >= 29 && side <= 400) return phone().loadThumbnail(photo, new Size(side, side), null);
        return ImageDecoder.decodeBitmap(ImageDecoder.createSource(phone(), photo), (decoder, about, source) -> {
            Size whole = about.getSize();
            double part = Math.min(1, (double) side / Math.max(whole.getWidth(), whole.getHeight()));
            decoder.setAllocator(ImageDecoder.ALLOCATOR_SOFTWARE);
            decoder.setTargetSize(
                Math.max(1, (int) Math.round(part * whole.getWidth())),
                Math.max(1, (int) Math.round(part * whole.getHeight()))
            );
        });
    }

    /** Small and as the camera lay. The web view reads whatever photos an Android 8 can read, so none larger is needed. */
    @SuppressWarnings("deprecation")
    private Bitmap drawByAndroid8(Uri photo) throws IOException {
        long id = ContentUris.parseId(photo);
        int size = MediaStore.Images.Thumbnails.MINI_KIND;
        Bitmap lying = MediaStore.Images.Thumbnails.getThumbnail(phone(), id, size, null);
        if (lying == null) throw new FileNotFoundException(photo.toString());
        Matrix upright = new Matrix();
        try (Cursor found = find(new String[] { "orientation" }, FileColumns._ID + " = ?", String.valueOf(id))) {
            if (found.moveToFirst()) upright.postRotate(found.getInt(0));
        }
        return Bitmap.createBitmap(lying, 0, 0, lying.getWidth(), lying.getHeight(), upright, true);
    }

    /** Where the web view finds the photo itself, as it is now. */
    @PluginMethod
    public void original(PluginCall call) {
        answer(call, () -> {
            Uri photo = Uri.parse(call.getString("id"));
            boolean withPlace = Build.VERSION.SDK_INT >= 29 && may("places");
            return new JSObject()
                .put("address", (withPlace ? MediaStore.setRequireOriginal(photo) : photo).toString())
                .put("type", phone().getType(photo));
        });
    }

    /**
     * Among the pictures of the user, where they outlive the app. `data` is Base64. Fails with the code "denied" or
     * "full".
     */
    @PluginMethod
    public void save(PluginCall call) {
        if (Build.VERSION.SDK_INT >= 29 || may("saving")) write(call);
        else requestPermissionForAlias("saving", call, "saveIfAllowed");
    }

    @PermissionCallback
    private void saveIfAllowed(PluginCall call) {
        if (may("saving")) write(call);
        else call.reject("The user keeps his pictures to himself", "denied");
    }

    private void write(PluginCall call) {
        worker.execute(() -> {
            byte[] picture = {};
            try {
                picture = Base64.decode(call.getString("data"), Base64.DEFAULT);
                write(picture, call.getString("name"), call.getString("type"));
                call.resolve();
            } catch (Exception | OutOfMemoryError error) {
                boolean isFull = Environment.getExternalStorageDirectory().getUsableSpace() < picture.length + 1_000_000;
                call.reject(error.toString(), isFull ? "full" : "failed");
            }
        });
    }

    @SuppressWarnings("deprecation")
    private void write(byte[] picture, String name, String type) throws IOException {
        ContentValues about = new ContentValues();
        about.put(MediaStore.Images.Media.DISPLAY_NAME, name);
        about.put(MediaStore.Images.Media.MIME_TYPE, type);
        if (Build.VERSION.SDK_INT >= 29) {
            about.put(MediaStore.Images.Media.RELATIVE_PATH, Environment.DIRECTORY_PICTURES + "/" + ownFolder);
            about.put(MediaStore.Images.Media.IS_PENDING, 1);
        } else {
            about.put(MediaStore.Images.Media.DATA, freeFile(name).getPath());
        }
        Uri place = phone().insert(MediaStore.Images.Media.EXTERNAL_CONTENT_URI, about);
        if (place == null) throw new IOException("Android takes no picture");
        try {
            try (OutputStream file = phone().openOutputStream(place)) {
                file.write(picture);
            }
            if (Build.VERSION.SDK_INT >= 29) {
                ContentValues done = new ContentValues();
                done.put(MediaStore.Images.Media.IS_PENDING, 0);
                phone().update(place, done, null, null);
            }
        } catch (Exception error) {
            phone().delete(place, null, null);
            throw error;
        }
    }

    /** From Android 10 on the phone itself finds a name that no other picture has. */
    @SuppressWarnings("deprecation")
    private static File freeFile(String name) throws IOException {
        File folder = new File(Environment.getExternalStoragePublicDirectory(Environment.DIRECTORY_PICTURES), ownFolder);
        if (!folder.isDirectory() && !folder.mkdirs()) throw new IOException("No folder " + folder);
        File file = new File(folder, name);
        for (int copy = 2; file.exists(); copy++) file = new File(folder, copy + "_" + name);
        return file;
    }
}
